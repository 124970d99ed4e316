const TIME = /^\d{4}-\d\d-\d\d[T ]\d\d:\d\d/

/**
 * Whether a record says nothing else than what was sent. What either of them leaves open counts as agreed; servers may
 * write a number as text, and a time in another zone.
 */
export function agrees(record: unknown, sent: unknown): boolean {
  if (isOpen(record) || isOpen(sent)) return true
  if (Array.isArray(sent)) {
    return Array.isArray(record) && record.length === sent.length && sent.every((one, at) => agrees(record[at], one))
  }
  if (typeof sent === 'object') {
    const known = record as Record<string, unknown>
    return Object.entries(sent as object).every(([key, value]) => agrees(known[key], value))
  }
  const [one, other] = [String(record), String(sent)]
  if (TIME.test(one) && TIME.test(other)) return Date.parse(one) === Date.parse(other)
  return one === other || (one.trim() !== '' && Number(one) === Number(other))
}

function isOpen(value: unknown): boolean {
  return value === undefined || value === null || value === ''
}
