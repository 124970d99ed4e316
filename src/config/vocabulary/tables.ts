/** Maps each key to one field of its row. */
export function pick<K extends string, R extends object, F extends keyof R>(
  table: Readonly<Record<K, R>>,
  field: F,
): Readonly<Record<K, R[F]>> {
  return mapRows(table, (row) => row[field])
}

/** Adds each row's key to the row as a field, unless the row already has that field. */
export function keyed<F extends string, K extends string, R extends object>(
  field: F,
  table: Readonly<Record<K, R>>,
): Readonly<Record<K, Record<F, K> & R>> {
  return mapRows(table, (row, key) => ({ [field]: key, ...row }) as Record<F, K> & R)
}

/** Converts each row of a table, and keeps the keys. */
export function mapRows<K extends string, V, W>(
  table: Readonly<Record<K, V>>,
  convert: (row: V, key: K) => W,
): Readonly<Record<K, W>> {
  const rows = Object.entries(table) as [K, V][]
  return Object.fromEntries(rows.map(([key, row]) => [key, convert(row, key)])) as Record<K, W>
}

/** Data of a progress stepper: the active step, counted from 1, and the title of each step. */
export interface StepModel {
  /** If it is one more than the number of steps, all steps are complete. */
  readonly step: number
  readonly title: readonly string[]
}

export function stepsOf<K extends string>(table: Readonly<Record<K, StepModel>>): Readonly<Record<K, StepModel>> {
  return mapRows(table, ({ step, title }) => ({ step, title }))
}

/** The fields of a record that a view shows, in this order, with their titles. */
export type FieldTitles<K extends string = string> = Readonly<Partial<Record<K, string>>>
