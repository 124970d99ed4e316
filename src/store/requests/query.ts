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

/** More ids would make an address longer than web servers take. */
const MAX_IDS_PER_REQUEST = 100

/** All rows that belong to these ids, from as many questions side by side as their addresses need. */
export async function requestInBatches<Row>(
  ids: readonly string[],
  ask: (block: string[]) => Promise<readonly Row[]>,
): Promise<Row[]> {
  const count = Math.ceil(ids.length / MAX_IDS_PER_REQUEST)
  const blocks = Array.from({ length: count }, (_, at) =>
    ids.slice(at * MAX_IDS_PER_REQUEST, (at + 1) * MAX_IDS_PER_REQUEST),
  )
  return (await Promise.all(blocks.map(ask))).flat()
}
