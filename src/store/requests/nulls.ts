/**
 * Reads every null of a reply as undefined, so that `?` in a record's type says all that there is to know: a value may
 * be missing. Its key stays, and takes the old value away where the record is merged into an older one.
 */
export function withoutNulls<T>(value: T): T
export function withoutNulls(value: unknown): unknown {
  if (typeof value !== 'object') return value
  if (value === null) return undefined
  for (const [key, member] of Object.entries(value)) {
    if (typeof member === 'object') (value as Record<string, unknown>)[key] = withoutNulls(member)
  }
  return value
}
