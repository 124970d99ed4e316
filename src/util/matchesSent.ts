import { readDate } from './dateUtil'

const TIME = /^\d{4}-\d\d-\d\d[T ]\d\d:\d\d/

/**
 * Whether a record says what was sent. Servers may write a number as text, and a time in another zone. What the record
 * leaves open counts as said, unless it has to say all: then only what is empty or zero may be left out. Lists may have
 * another order.
 */
export function matchesSent(record: unknown, sent: unknown, { all = false } = {}): boolean {
  if (sent === undefined) return true
  if (isOpen(sent)) return !all || isEmptyOrZero(record)
  if (isOpen(record)) return !all || isEmptyOrZero(sent)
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

function isOpen(value: unknown): boolean {
  return value === undefined || value === null || value === ''
}

function isEmptyOrZero(value: unknown): boolean {
  return isOpen(value) || Number(value) === 0
}
