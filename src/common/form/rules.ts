/** Returns the error text for a value, or nothing if the value is fine. */
export type Rule<V> = (value: V) => string | false | undefined

/** Rejects blanks and empty lists. Zero counts as filled in; `notZero` rejects it. */
export function filled(message: string): Rule<unknown> {
  return (value) => !String(value ?? '').trim() && message
}

export const notEmpty = filled('该项不能为空')

export const phoneNumber: Rule<string> = (value) => !/^1\d{10}$/.test(value) && '手机号码有误，请重填'

export function notZero(message: string): Rule<unknown> {
  return (value) => !Number(value) && message
}

export function atLeast(minimum: number, message: string): Rule<unknown> {
  return (value) => Number(value) < minimum && message
}

export function moreThan(limit: number, message: string): Rule<unknown> {
  return (value) => Number(value) <= limit && message
}

export function atMost(maximum: number, message: string): Rule<unknown> {
  return (value) => Number(value) > maximum && message
}

export function notLonger(characters: number, message: string): Rule<string> {
  return (value) => value.length > characters && message
}

/** Returns rules for a short text that the user must enter, usually a reason. */
export function getReasonRules(name: string, ifEmpty = `${name}不能为空`): Rule<string>[] {
  return [filled(ifEmpty), notLonger(20, `${name}不能超过20个字`)]
}
