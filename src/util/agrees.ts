import { readDate } from './dateUtil'

const TIME = /^\d{4}-\d\d-\d\d[T ]\d\d:\d\d/

/**
 * Whether a record says what was sent. Servers may write a number as text, and a time in another zone. What the record
 * leaves open counts as said, unless it has to say all: then only what is empty or zero may be left out. Lists may have
 * another order.
 */
export function agrees(record: unknown, sent: unknown, { all = false } = {}): boolean {
  if (sent === undefined) return true
  if (isOpen(sent)) return !all || isNothing(record)
  if (isOpen(record)) return !all || isNothing(sent)
  if (Array.isArray(sent)) {
    return (
      Array.isArray(record) &&
      record.length === sent.length &&
      sent.every((one) => record.some((kept) => agrees(kept, one, { all })))
    )
  }
  if (typeof sent === 'object') {
    const known = record as Record<string, unknown>
    return Object.entries(sent as object).every(([key, value]) => agrees(known[key], value, { all }))
  }
  const [one, other] = [String(record), String(sent)]
  if (TIME.test(one) && TIME.test(other)) return readDate(one).isSame(readDate(other))
  return one === other || (one.trim() !== '' && Number(one) === Number(other))
}

/** What a record would say by now if only its user had changed it, whose words are given: all else is as he knew it. */
export function withOwn<T>(known: T, now: unknown, words: readonly object[]): T {
  if (!isMembers(known) || !isMembers(now)) return known
  if (Array.isArray(known)) return known.map((one, at) => withOwn(one, now[at], words)) as typeof known
  // What names another record is not about this one.
  const isAbout = (part: object) =>
    Object.entries(part).every(([name, id]) => !/id$/i.test(name) || agrees(now[name], id))
  const parts = words.filter(isAbout).flatMap((part) => Object.entries(part))
  const isOwn = ([key, value]: [string, unknown]) =>
    parts.some(([name, sent]) => name === key && sent !== undefined && agrees(value, sent, { all: true }))
  const others = Object.entries(known).map(([key, value]) => [key, withOwn(value, now[key], words)])
  return { ...Object.fromEntries(others), ...Object.fromEntries(Object.entries(now).filter(isOwn)) }
}

function isMembers(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null
}

function isOpen(value: unknown): boolean {
  return value === undefined || value === null || value === ''
}

function isNothing(value: unknown): boolean {
  return isOpen(value) || Number(value) === 0
}
