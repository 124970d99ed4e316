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
export function createAnalysisRoutes(
  handlers: Partial<Record<EndpointName, (analysis: Analysis) => unknown>>,
): Route[] {
  return Object.entries(handlers).map(([endpoint, handler]) =>
    route('GET', endpoint as EndpointName, (call) => ({ data: handler(createAnalysis(call)) })),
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
 * How much the amount per cubic metre varies from month to month. 0 means that it is always the same, as for sales,
 * because contracts fix the prices. 1 means up to 20 %, and also applies to all values that are not listed.
 */
const VARIATION: Readonly<Record<string, number>> = { made: 0, sale: 0, payable: 0.25, paid: 0.25, income: 0.5 }

/** Creates the analysis of the caller's company, or of another company in the same group. */
export function createAnalysis({ world, session, query }: SignedInCall, tid = session.tid) {
  const getParam = (name: string): string => text(query[name])
  /**
   * Returns the factor by which a value varies. It is the same for all days of a month, so that they add up to the
   * monthly value. Each hour has a factor of its own.
   */
  const getVariation = (name: string, date: string): number =>
    1 + (VARIATION[name] ?? 1) * (getStableFactor(tid + name + date.slice(0, 7)) - 1)
  const series = (name: string, perCubicMetre: number, timeLimit = getParam('timeLimit')): Dated[] =>
    productionOf(world, tid, timeLimit).map(({ date, total }) => {
      return { date, value: roundAmount(total * perCubicMetre * getVariation(name, date)) }
    })
  const total = (...args: Parameters<typeof series>): number =>
    roundAmount(series(...args).reduce((sum, { value }) => sum + value, 0))
  return {
    world,
    tid,
    getParam,
    /** Values by month, day or hour, for the `timeLimit` of the request unless another is given. */
    series,
    values: (...args: Parameters<typeof series>): number[] => series(...args).map(({ value }) => value),
    total,
    /** Values that do not depend on the production. */
    rates: (name: string, valueOf: (factor: number) => number, timeLimit = getParam('timeLimit')): Dated[] =>
      productionOf(world, tid, timeLimit).map(({ date }) => ({
        date,
        value: roundAmount(valueOf(getVariation(name, date))),
      })),
    /** Divides an amount unevenly among names, to two decimals. */
    shares: (names: readonly string[], amount: number): Named[] => {
      const weightOf = (name: string): number => getStableFactor(name) ** 4
      const weight = names.reduce((sum, name) => sum + weightOf(name), 0)
      return names.map((name) => ({ name, value: Math.round((100 * amount * weightOf(name)) / weight) / 100 }))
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
