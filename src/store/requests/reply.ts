/** What fields are called that hold a measure, such as `distance`, `scheduledCa` and `cubic-amount`, or a flag: `isDefault`. */
const MEASURE = /[dD]istance|[vV]olume|[aA]mount|[qQ]uantity|[qQ]uality|[wW]eight|C[aA]$|Count$|\bcount$|Dist$|^is[A-Z]/

/**
 * Makes a reply what the records' types say, because services differ in how they write the same thing:
 * - Null becomes undefined, so that `?` in a type is all that readers need to know. The key stays, so that merging the
 *   record into an older one also removes the old value.
 * - Records that a list has lost leave no gap in it. Among figures, the gap keeps its place.
 * - Measures and flags are numbers, also those that come as text, such as a distance that was sent as "5.0". The numbers of
 *   phones, orders and trucks (`mobileNo`) are texts.
 */
export function readReply<T>(value: T, name?: string): T
export function readReply(value: unknown, name = ''): unknown {
  if (value === null) return undefined
  if (Array.isArray(value)) {
    const isOfRecords = value.every((member) => typeof member === 'object')
    const kept = isOfRecords ? value.filter(Boolean) : value
    return kept.map((member) => (typeof member === 'object' ? readReply(member) : member))
  }
  if (typeof value === 'object') {
    const members = value as Record<string, unknown>
    for (const [key, member] of Object.entries(members)) members[key] = readReply(member, key)
  }
  if (typeof value === 'number' && name.endsWith('No')) return String(value)
  if (typeof value === 'string' && MEASURE.test(name)) return measureOf(value)
  return value
}

/** An empty text is no measure; one with more than a number in it stays as it is. */
function measureOf(text: string): string | number | undefined {
  if (!text.trim()) return undefined
  return Number.isNaN(Number(text)) ? text : Number(text)
}

/** The way back: what the server has given goes to it with its nulls again. */
export function withNulls<T>(value: T): T {
  return JSON.parse(JSON.stringify(value, (_, member: unknown) => (member === undefined ? null : member)))
}
