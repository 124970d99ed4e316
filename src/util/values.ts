import { DebugLog } from './debugLog'

/** Returns a deep copy of plain data, without functions and undefined values. */
export function getCopy<T>(value: T): T {
  return value === undefined ? value : JSON.parse(JSON.stringify(value))
}

/** Returns whether plain data has the same content, in the same order. */
export function isSame(one: unknown, other: unknown): boolean {
  return JSON.stringify(one) === JSON.stringify(other)
}

/** Older web views lack `at(-1)` until the polyfills load, and these load after the login page. */
export function lastOf<T>(list: readonly T[]): T | undefined {
  return list[list.length - 1]
}

/** Returns the letter of a point on a route: A, B, C. */
export function letterAt(index: number): string {
  return String.fromCharCode('A'.charCodeAt(0) + index)
}

export function withUnit(value: number | null | undefined, unit: string): string | undefined {
  return value == null ? undefined : `${value}${unit}`
}

/** Encodes an id as one segment of a URL path, or a token as a parameter of the query. */
export function encodePathSegment(id: string | number | null | undefined): string {
  return encodeURIComponent(id ?? '')
}

/** Rounds halves up. Returns a number, so 12.0 is shown as 12. */
export function keepOneDecimal(value: number | string): number {
  return rounded(value, 10)
}

export function keepTwoDecimal(value: number | string): number {
  return rounded(value, 100)
}

export function keepFourDecimal(value: number | string): number {
  return rounded(value, 10_000)
}

export function keepFiveDecimal(value: number | string): number {
  return rounded(value, 100_000)
}

function rounded(value: number | string, parts: number): number {
  return Math.round(Number(value) * parts) / parts
}

/** Groups the thousands of positive numbers; returns all others unchanged. */
export function formatNum(value: number): number | string {
  return value > 0 ? groupThousands(String(value)) : value
}

/** Groups the thousands of all numbers in a text, such as "12,345.67万元". */
export function groupThousands(text: string): string {
  return text.replace(
    /(\d+)(\.\d+)?/g,
    (_, whole: string, fraction = '') => whole.replace(/\B(?=(\d{3})+$)/g, ',') + fraction,
  )
}

export function JudgeFileType(nameOrAddress: string): 'video' | 'image' {
  return nameOrAddress.includes('.mp4') ? 'video' : 'image'
}

/** Returns a function for `sort()` that compares records by the numeric value of a field. */
export function compareForBottomNav<K extends string>(field: K) {
  return (a: Record<K, number | string>, b: Record<K, number | string>): number => Number(a[field]) - Number(b[field])
}

export function isJSON(text: unknown): boolean {
  if (typeof text !== 'string') {
    DebugLog.log('It is not a string!')
    return false
  }
  try {
    JSON.parse(text)
    return true
  } catch (error) {
    DebugLog.log(error)
    return false
  }
}

/** Returns a function that runs only once at a time. Calls during a run get the result of that run. */
export function singleFlight<T>(run: () => Promise<T>): () => Promise<T> {
  let pending: Promise<T> | undefined
  return () => (pending ??= run().finally(() => (pending = undefined)))
}

/** Formats a distance in kilometres, or "–" if it's unknown. */
export function kilometres(distance: number | undefined): string {
  return `${distance?.toFixed(2) ?? '–'}公里`
}
