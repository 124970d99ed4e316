/** What is wrong with a value, in the user's words; nothing when it will do. */
export type Rule<V> = (value: V) => string | false | undefined

/** Blanks and an empty list say nothing. Zero is a value here; where it is none, see `notZero`. */
export function filled(message: string): Rule<unknown> {
  return (value) => !String(value ?? '').trim() && message
}

export const needed = filled('该项不能为空')

export const phoneNumber: Rule<string> = (value) => !/^1\d{10}$/.test(value) && '手机号码有误，请重填'

export function notZero(message: string): Rule<unknown> {
  return (value) => !Number(value) && message
}

export function atLeast(least: number, message: string): Rule<unknown> {
  return (value) => Number(value) < least && message
}

export function moreThan(limit: number, message: string): Rule<unknown> {
  return (value) => Number(value) <= limit && message
}

export function atMost(most: number, message: string): Rule<unknown> {
  return (value) => Number(value) > most && message
}

export function notLonger(characters: number, message: string): Rule<string> {
  return (value) => value.length > characters && message
}
