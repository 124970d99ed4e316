/** What is wrong with a value, in the user's words; nothing when it will do. */
export type Rule<V> = (value: V) => string | false | undefined

/** Zero is a value here; where it is none, see `notZero`. */
export function filled(message: string): Rule<unknown> {
  return (value) => (value == null || value === '' || (Array.isArray(value) && !value.length)) && message
}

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
