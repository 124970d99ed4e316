/** One field of every row, by the row's key. */
export function pick<K extends string, R extends object, F extends keyof R>(
  table: Readonly<Record<K, R>>,
  field: F,
): Readonly<Record<K, R[F]>> {
  return mapRows(table, (row) => row[field])
}

/** The table with each row's key as a field of the row, unless the row brings its own. */
export function keyed<F extends string, K extends string, R extends object>(
  field: F,
  table: Readonly<Record<K, R>>,
): Readonly<Record<K, Record<F, K> & R>> {
  return mapRows(table, (row, key) => ({ [field]: key, ...row }) as Record<F, K> & R)
}

export function mapRows<K extends string, V, W>(
  table: Readonly<Record<K, V>>,
  change: (row: V, key: K) => W,
): Readonly<Record<K, W>> {
  const rows = Object.entries(table) as [K, V][]
  return Object.fromEntries(rows.map(([key, row]) => [key, change(row, key)])) as Record<K, W>
}
