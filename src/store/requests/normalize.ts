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
 * - Null entries are removed from lists of records. In other lists they become undefined, because positions matter.
 * - Numeric strings in measures and flags become numbers, such as "5.0" for a distance. Phone, order and truck numbers
 *   become strings. Their names end in "No", such as `mobileNo`.
 */
export function normalizeResponse<T>(value: T, prefix: string, name?: string): T
export function normalizeResponse(value: unknown, prefix: string, name = ''): unknown {
  if (value === null) return undefined
  if (Array.isArray(value)) {
    const isListOfRecords = value.every((item) => typeof item === 'object')
    const items = isListOfRecords ? value.filter(Boolean) : value
    return items.map((item) => (typeof item === 'object' ? normalizeResponse(item, prefix) : item))
  }
  if (typeof value === 'object') {
    const record = value as Record<string, unknown>
    for (const [key, field] of Object.entries(record)) record[key] = normalizeResponse(field, prefix, key)
  }
  if (typeof value !== 'number' && typeof value !== 'string') return value
  // Phone, order and truck numbers are strings, because users may enter letters, and zeros in front matter.
  const isIdentifier = name.endsWith('No')
  if (!isIdentifier && !MEASURE.test(name)) return value
  // Remember the type only of values that can be sent as a number or as a string. "unknown" can only be a string.
  if (typeof parseMeasure(String(value)) === 'number') originalTypes.set(prefix + name, typeof value)
  if (isIdentifier) return String(value)
  return typeof value === 'number' ? value : parseMeasure(value)
}

/** Returns undefined for an empty string, and the string itself if it is not a number. */
function parseMeasure(text: string): string | number | undefined {
  if (!text.trim()) return undefined
  return Number.isNaN(Number(text)) ? text : Number(text)
}

/** Restores the format in which the service has sent the fields, because some services accept no other. */
export function restoreFormat<T>(value: T, prefix: string): T {
  return JSON.parse(
    JSON.stringify(value, (name, field: unknown) => {
      if (field === undefined) return null
      const type = originalTypes.get(prefix + name)
      if (type === 'string' && typeof field === 'number') return String(field)
      if (type !== 'number' || typeof field !== 'string') return field
      // The service cannot have sent a string such as "0012" as a number.
      return String(Number(field)) === field ? Number(field) : field || null
    }),
  )
}
