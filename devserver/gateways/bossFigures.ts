import type { EndpointName } from '@/config/endpoints'
import { route, text, type Route, type SignedInCall } from '../route'
import { productionOf } from '../world/production'

/*
 * What a boss reads in his analyses: an address is a row, with the shape of its answer.
 *
 *   BOSS_PURCHASE_COUNT: (asked) => ({ payable: asked.values('payable', 0.033), actually: … }),
 *
 * All amounts hang on the concrete that the company made: so much for each cubic metre, a little more or less from
 * one month or day to the next. So they fit one another and the figures of the homes.
 */
export function bossFigures(answers: Partial<Record<EndpointName, (asked: Asked) => unknown>>): Route[] {
  return Object.entries(answers).map(([address, answer]) =>
    route('GET', address as EndpointName, (call) => ({ data: answer(askedBy(call)) })),
  )
}

export interface Dated {
  date: string
  value: number
}

interface Named {
  name: string
  value: number
}

export type Asked = ReturnType<typeof askedBy>

/** What is asked of the caller's company, or of another one of his group. */
export function askedBy({ world, session, query }: SignedInCall, tid = session.tid) {
  const asked = (name: string): string => text(query[name])
  const course = (figure: string, perVolume: number, timeLimit = asked('timeLimit')): Dated[] =>
    courseOf(productionOf(world, tid, timeLimit), figure, perVolume)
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
    /** What there is of a figure in all, divided among some. */
    shares: (names: readonly string[], ...figure: Parameters<typeof course>): Named[] => {
      const weightOf = (name: string): number => sway(name + figure[0]) ** 4
      const weight = names.reduce((sum, name) => sum + weightOf(name), 0)
      const all = total(...figure)
      return names.map((name) => ({ name, value: tidy((all * weightOf(name)) / weight) }))
    },
  }
}

export function courseOf(made: readonly { date: string; total: number }[], figure: string, perVolume: number): Dated[] {
  return made.map(({ date, total }) => ({ date, value: tidy(total * perVolume * sway(figure + date)) }))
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
