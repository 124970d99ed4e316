import type { EndpointName } from '@/config/endpoints'
import { route, text, type Route, type SignedInCall } from '../route'
import { productionOf } from '../world/production'

/*
 * Creates the routes of a boss's analyses. Each row maps an endpoint to a function that returns its data:
 *
 *   BOSS_PURCHASE_COUNT: (analysis) => ({ payable: analysis.values('payable', 0.033), actually: … }),
 *
 * All amounts derive from the company's production: a fixed rate per cubic metre, with small differences between the
 * months. Use the same name for the same value everywhere, so that all screens agree.
 */
export function bossAnalysis(answers: Partial<Record<EndpointName, (analysis: Analysis) => unknown>>): Route[] {
  return Object.entries(answers).map(([address, answer]) =>
    route('GET', address as EndpointName, (call) => ({ data: answer(createAnalysis(call)) })),
  )
}

interface Dated {
  date: string
  value: number
}

interface Named {
  name: string
  value: number
}

export type Analysis = ReturnType<typeof createAnalysis>

/**
 * How strongly a value varies apart from the production; 1 if not listed. Sales do not, because contracts fix the
 * prices.
 */
const VARIATION: Readonly<Record<string, number>> = { made: 0, sale: 0, payable: 0.25, paid: 0.25, income: 0.5 }

/** Creates the analysis of the caller's company, or of another company in the same group. */
export function createAnalysis({ world, session, query }: SignedInCall, tid = session.tid) {
  const analysis = (name: string): string => text(query[name])
  /**
   * Returns the factor by which a value varies. It is the same for all days of a month, so that they add up to the
   * monthly value.
   */
  const getVariation = (figure: string, date: string): number =>
    1 + (VARIATION[figure] ?? 1) * (getStableFactor(tid + figure + date.slice(0, 7)) - 1)
  const series = (figure: string, perVolume: number, timeLimit = analysis('timeLimit')): Dated[] =>
    productionOf(world, tid, timeLimit).map(({ date, total }) => {
      return { date, value: roundAmount(total * perVolume * getVariation(figure, date)) }
    })
  const total = (...figure: Parameters<typeof series>): number =>
    roundAmount(series(...figure).reduce((sum, { value }) => sum + value, 0))
  return {
    world,
    tid,
    text: analysis,
    /** Values by month or day, for the `timeLimit` of the request unless another is given. */
    series,
    values: (...figure: Parameters<typeof series>): number[] => series(...figure).map(({ value }) => value),
    total,
    /** Values that do not depend on the production. */
    rates: (figure: string, valueOf: (factor: number) => number, timeLimit = analysis('timeLimit')): Dated[] =>
      productionOf(world, tid, timeLimit).map(({ date }) => ({
        date,
        value: roundAmount(valueOf(getVariation(figure, date))),
      })),
    /** Divides an amount unevenly among names, to two decimals. */
    shares: (names: readonly string[], all: number): Named[] => {
      const weightOf = (name: string): number => getStableFactor(name) ** 4
      const weight = names.reduce((sum, name) => sum + weightOf(name), 0)
      return names.map((name) => ({ name, value: Math.round((100 * all * weightOf(name)) / weight) / 100 }))
    },
  }
}

/** Returns a factor between 0.8 and 1.2 that is always the same for the same text. */
export function getStableFactor(text: string): number {
  let sum = 0
  for (const letter of text) sum = (sum * 31 + (letter.codePointAt(0) ?? 0)) % 9973
  return 0.8 + ((sum * 151) % 401) / 1000
}

/** Rounds to six significant digits, because amounts need no more. */
export function roundAmount(value: number): number {
  return Number(value.toPrecision(6))
}
