import type { EndpointName } from '@/config/endpoints'
import { route, text, type Route, type SignedInCall } from '../route'
import { productionOf } from '../world/production'

/*
 * What a boss reads in his analyses: an address is a row, with the shape of its answer.
 *
 *   BOSS_PURCHASE_COUNT: (asked) => ({ payable: asked.values('payable', 0.033), actually: … }),
 *
 * All amounts hang on the concrete that the company made: so much for each cubic metre, a little more or less from
 * one month to the next. A figure has one name wherever it is asked for, so that all screens agree on it.
 */
export function bossFigures(answers: Partial<Record<EndpointName, (asked: Asked) => unknown>>): Route[] {
  return Object.entries(answers).map(([address, answer]) =>
    route('GET', address as EndpointName, (call) => ({ data: answer(askedBy(call)) })),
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

export type Asked = ReturnType<typeof askedBy>

/** How far a figure strays from the concrete, as a part of what others do: a price stands in the contracts. */
const LOOSENESS: Readonly<Record<string, number>> = { made: 0, sale: 0, payable: 0.25, paid: 0.25, income: 0.5 }

/** What is asked of the caller's company, or of another one of his group. */
export function askedBy({ world, session, query }: SignedInCall, tid = session.tid) {
  const asked = (name: string): string => text(query[name])
  /** Between 0.8 and 1.2. The days of a month have its chance: their sum is the month's. */
  const chanceOf = (figure: string, date: string): number =>
    1 + (LOOSENESS[figure] ?? 1) * (sway(tid + figure + date.slice(0, 7)) - 1)
  const course = (figure: string, perVolume: number, timeLimit = asked('timeLimit')): Dated[] =>
    productionOf(world, tid, timeLimit).map(({ date, total }) => {
      return { date, value: tidy(total * perVolume * chanceOf(figure, date)) }
    })
  const total = (...figure: Parameters<typeof course>): number =>
    tidy(course(...figure).reduce((sum, { value }) => sum + value, 0))
  return {
    world,
    tid,
    text: asked,
    /** A figure by month or day of the time limit that was asked for, or of another. */
    course,
    values: (...figure: Parameters<typeof course>): number[] => course(...figure).map(({ value }) => value),
    total,
    /** A figure that does not grow with the production. */
    rates: (figure: string, valueOf: (chance: number) => number, timeLimit = asked('timeLimit')): Dated[] =>
      productionOf(world, tid, timeLimit).map(({ date }) => ({ date, value: tidy(valueOf(chanceOf(figure, date))) })),
    /** An amount divided among some, to two decimals. */
    shares: (names: readonly string[], all: number): Named[] => {
      const weightOf = (name: string): number => sway(name) ** 4
      const weight = names.reduce((sum, name) => sum + weightOf(name), 0)
      return names.map((name) => ({ name, value: Math.round((100 * all * weightOf(name)) / weight) / 100 }))
    },
  }
}

/** Between 0.8 and 1.2, and always the same for a text. */
export function sway(text: string): number {
  let sum = 0
  for (const letter of text) sum = (sum * 31 + (letter.codePointAt(0) ?? 0)) % 9973
  return 0.8 + ((sum * 151) % 401) / 1000
}

/** Nobody keeps books to a ten-thousandth of a yuan. */
export function tidy(value: number): number {
  return Number(value.toPrecision(6))
}
