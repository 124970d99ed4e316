import type { ApiEnvelope, Paged } from '../types'

export function emptyList<T>(): Paged<T> {
  return { data: [], total: null }
}

/** Replaces the rows within the same array, so that references to the array stay valid. */
export function replaceRows<T>(target: T[], rows: readonly T[]): void {
  target.splice(0, target.length, ...rows)
}

/** Replaces the rows with the first page. */
export function setRows<T>(list: Paged<T>, page: ApiEnvelope<T[]>): void {
  replaceRows(list.data, page.data)
  list.total = page.total ?? null
}

/** Adds the next page and updates the total. */
export function appendRows<T>(list: Paged<T>, page: ApiEnvelope<T[]>): void {
  list.data.push(...page.data)
  list.total = page.total ?? null
}

/** Replaces the rows of a list whose total counts the loaded rows, not those on the server. */
export function setLocalRows<T>(list: Paged<T>, rows: readonly T[]): void {
  replaceRows(list.data, rows)
  list.total = list.data.length
}

export function appendLocalRows<T>(list: Paged<T>, rows: readonly T[]): void {
  list.data.push(...rows)
  list.total = list.data.length
}

/** Copies the record's fields into the row with the same `key`, and keeps the row's other fields. 1 and "1" match. */
export function mergeRow<T extends object>(rows: T[], record: Partial<T>, key: keyof T): void {
  for (const row of rows) if (String(row[key]) === String(record[key])) Object.assign(row, record)
}

/** Merges new data into the displayed record, or replaces the record if the data belongs to another one. */
export function mergeRecord<T extends object>(current: T, update: Partial<T>, key: keyof T): T {
  const isSameRecord = !(key in update) || update[key] === current[key]
  return isSameRecord ? { ...current, ...update } : ({ ...update } as T)
}
