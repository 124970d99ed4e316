/** What fields are called that hold a measure, such as `distance`, `scheduledCa` and `cubic-amount`, or a flag: `isDefault`. */
const MEASURE = /[dD]istance|[vV]olume|[aA]mount|[qQ]uantity|[qQ]uality|[wW]eight|C[aA]$|Count$|\bcount$|Dist$|^is[A-Z]/

/** Whether a service writes such a field as a number or as a text, by the prefix of its messages and the field's name. */
const originalTypes = new Map<string, string>()

/**
 * Makes a reply what the records' types say, because services differ in how they write the same thing:
 * - Null becomes undefined, so that `?` in a type is all that readers need to know. The key stays, so that merging the
 *   record into an older one also removes the old value.
 * - Records that a list has lost leave no gap in it. Among figures, the gap keeps its place.
 * - Measures and flags are numbers, also those that come as text, such as a distance that was sent as "5.0". The numbers of
 *   phones, orders and trucks (`mobileNo`) are texts.
 */
export function normalizeResponse<T>(value: T, service: string, name?: string): T
export function normalizeResponse(value: unknown, service: string, name = ''): unknown {
  if (value === null) return undefined
  if (Array.isArray(value)) {
    const isOfRecords = value.every((member) => typeof member === 'object')
    const storeResponse = isOfRecords ? value.filter(Boolean) : value
    return storeResponse.map((member) => (typeof member === 'object' ? normalizeResponse(member, service) : member))
  }
  if (typeof value === 'object') {
    const members = value as Record<string, unknown>
    for (const [key, member] of Object.entries(members)) members[key] = normalizeResponse(member, service, key)
  }
  if (typeof value !== 'number' && typeof value !== 'string') return value
  const isNumber = name.endsWith('No')
  if (!isNumber && !MEASURE.test(name)) return value
  // Only what can be written both ways tells how the service does it.
  if (typeof parseMeasure(String(value)) === 'number') originalTypes.set(service + name, typeof value)
  if (typeof value === 'number') return isNumber ? String(value) : value
  return isNumber ? value : parseMeasure(value)
}

/** An empty text is no measure; one with more than a number in it stays as it is. */
function parseMeasure(text: string): string | number | undefined {
  if (!text.trim()) return undefined
  return Number.isNaN(Number(text)) ? text : Number(text)
}

/** The way back: what a service has given goes to it as it writes it, because some take it in no other way. */
export function restoreFormat<T>(value: T, service: string): T {
  return JSON.parse(
    JSON.stringify(value, (name, member: unknown) => {
      if (member === undefined) return null
      const type = originalTypes.get(service + name)
      if (type === 'string' && typeof member === 'number') return String(member)
      if (type !== 'number' || typeof member !== 'string') return member
      // A text such as "0012" was no number when it came.
      return String(Number(member)) === member ? Number(member) : member || null
    }),
  )
}
