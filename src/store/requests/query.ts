/** The form of a query in an address: nested records as JSON text, lists repeated as `key[]`. */
export function serializeQuery(query: object): string {
  const params = new URLSearchParams()
  for (const [key, value] of Object.entries(query)) {
    if (value === undefined || value === null) continue
    if (Array.isArray(value)) value.forEach((item) => params.append(`${key}[]`, toText(item)))
    else params.append(key, toText(value))
  }
  return params.toString()
}

function toText(value: unknown): string {
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}
