/**
 * Replaces every null of a reply with undefined, so that `?` in a record's type is all that readers need to know. The
 * key stays, so that merging the record into an older one also removes the old value.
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

/** The way back: what the server has given goes to it with its nulls again. */
export function withNulls<T>(value: T): T {
  return JSON.parse(JSON.stringify(value, (_, member: unknown) => (member === undefined ? null : member)))
}
