import { readDate } from './dateUtil'

const TIME = /^\d{4}-\d\d-\d\d[T ]\d\d:\d\d/

/**
 * Returns whether a record contains the values that were sent. Servers may return numbers as text, times in another
 * time zone, and lists in another order. Missing values match any value. With `all`, they match only values that are
 * empty or zero.
 */
export function matchesSent(record: unknown, sent: unknown, { all = false } = {}): boolean {
  if (sent === undefined) return true
  if (isBlank(sent)) return !all || isEmptyOrZero(record)
  if (isBlank(record)) return !all || isEmptyOrZero(sent)
  if (Array.isArray(sent)) {
    return (
      Array.isArray(record) &&
      record.length === sent.length &&
      sent.every((one) => record.some((kept) => matchesSent(kept, one, { all })))
    )
  }
  if (typeof sent === 'object') {
    const known = record as Record<string, unknown>
    return Object.entries(sent as object).every(([key, value]) => matchesSent(known[key], value, { all }))
  }
  const [one, other] = [String(record), String(sent)]
  if (TIME.test(one) && TIME.test(other)) return readDate(one).isSame(readDate(other))
  return one === other || (one.trim() !== '' && Number(one) === Number(other))
}

function isBlank(value: unknown): boolean {
  return value === undefined || value === null || value === ''
}

function isEmptyOrZero(value: unknown): boolean {
  return isBlank(value) || Number(value) === 0
}
