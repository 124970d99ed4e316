import { readDate } from './dateUtil'

const TIME = /^\d{4}-\d\d-\d\d[T ]\d\d:\d\d/

/**
 * Returns whether a record contains the values that were sent. Servers may return numbers as text, times in another
 * time zone, and lists in another order. Missing values match any value. With `all`, they match only values that are
 * empty or zero.
 */
export function matchesSent(record: unknown, sent: unknown, { all = false } = {}): boolean {
  // Undefined fields were left out of the request.
  if (sent === undefined) return true
  if (isBlank(sent)) return !all || isEmptyOrZero(record)
  if (isBlank(record)) return !all || isEmptyOrZero(sent)
  if (Array.isArray(sent)) {
    return (
      Array.isArray(record) &&
      record.length === sent.length &&
      sent.every((sentItem) => record.some((item) => matchesSent(item, sentItem, { all })))
    )
  }
  if (typeof sent === 'object') {
    const fields = record as Record<string, unknown>
    return Object.entries(sent as object).every(([key, value]) => matchesSent(fields[key], value, { all }))
  }
  const [text, sentText] = [String(record), String(sent)]
  if (TIME.test(text) && TIME.test(sentText)) return readDate(text).isSame(readDate(sentText))
  return text === sentText || (text.trim() !== '' && Number(text) === Number(sentText))
}

function isBlank(value: unknown): boolean {
  return value === undefined || value === null || value === ''
}

function isEmptyOrZero(value: unknown): boolean {
  return isBlank(value) || Number(value) === 0
}
