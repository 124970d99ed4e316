/**
 * Matches the names of measures, such as `distance`, `scheduledCa` and `cubic-amount`, and of flags, such as
 * `isDefault`.
 */
const MEASURE = /[dD]istance|[vV]olume|[aA]mount|[qQ]uantity|[qQ]uality|[wW]eight|C[aA]$|Count$|\bcount$|Dist$|^is[A-Z]/

/**
 * The type in which a service sends a field: number or string. The key is the request's prefix and the field's name.
 */
const originalTypes = new Map<string, string>()

/**
 * Normalizes a response to match the record types, because the services encode the same values differently:
 * - Null becomes undefined, so that an optional field has only one empty value. The key stays, so that merging the
 *   record into an older one clears the old value.
 * - Null entries are removed from lists of records. In lists of numbers they become undefined, because positions
 *   matter.
 * - Measures and flags become numbers, even if they arrive as strings, such as "5.0" for a distance. Phone, order and
 *   truck numbers (`mobileNo`) become strings.
 */
export function normalizeResponse<T>(value: T, service: string, name?: string): T
export function normalizeResponse(value: unknown, service: string, name = ''): unknown {
  if (value === null) return undefined
  if (Array.isArray(value)) {
    const isOfRecords = value.every((member) => typeof member === 'object')
    const items = isOfRecords ? value.filter(Boolean) : value
    return items.map((member) => (typeof member === 'object' ? normalizeResponse(member, service) : member))
  }
  if (typeof value === 'object') {
    const members = value as Record<string, unknown>
    for (const [key, member] of Object.entries(members)) members[key] = normalizeResponse(member, service, key)
  }
  if (typeof value !== 'number' && typeof value !== 'string') return value
  const isNumber = name.endsWith('No')
  if (!isNumber && !MEASURE.test(name)) return value
  // Remember the type only of values that could be sent in either way. Text such as "unknown" tells nothing.
  if (typeof parseMeasure(String(value)) === 'number') originalTypes.set(service + name, typeof value)
  if (typeof value === 'number') return isNumber ? String(value) : value
  return isNumber ? value : parseMeasure(value)
}

/** Returns undefined for an empty string, and the string itself if it is not a number. */
function parseMeasure(text: string): string | number | undefined {
  if (!text.trim()) return undefined
  return Number.isNaN(Number(text)) ? text : Number(text)
}

/** Restores the format in which the service has sent the fields, because some services accept no other. */
export function restoreFormat<T>(value: T, service: string): T {
  return JSON.parse(
    JSON.stringify(value, (name, member: unknown) => {
      if (member === undefined) return null
      const type = originalTypes.get(service + name)
      if (type === 'string' && typeof member === 'number') return String(member)
      if (type !== 'number' || typeof member !== 'string') return member
      // The service cannot have sent a string such as "0012" as a number.
      return String(Number(member)) === member ? Number(member) : member || null
    }),
  )
}
