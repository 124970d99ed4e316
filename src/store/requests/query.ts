/** Serializes a query string: nested objects as JSON, lists as repeated `key[]`. */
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

/** More ids would make the URL longer than web servers accept. */
const MAX_IDS_PER_REQUEST = 100

/** Returns all rows for these ids. Sends several requests in parallel if one URL would be too long. */
export async function requestInBatches<Row>(
  ids: readonly string[],
  fetchBatch: (ids: string[]) => Promise<readonly Row[]>,
): Promise<Row[]> {
  const count = Math.ceil(ids.length / MAX_IDS_PER_REQUEST)
  const batches = Array.from({ length: count }, (_, index) =>
    ids.slice(index * MAX_IDS_PER_REQUEST, (index + 1) * MAX_IDS_PER_REQUEST),
  )
  return (await Promise.all(batches.map(fetchBatch))).flat()
}
