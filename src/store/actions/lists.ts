import type { ApiEnvelope, Paged } from '../types'

export function emptyList<T>(): Paged<T> {
  return { data: [], total: null }
}

/** Replaces the kept rows within the same array, so that views of it follow. */
export function replaceRows<T>(kept: T[], rows: readonly T[]): void {
  kept.splice(0, kept.length, ...rows)
}

/** Replaces the kept rows with a first page. */
export function setRows<T>(list: Paged<T>, page: ApiEnvelope<T[]>): void {
  replaceRows(list.data, page.data)
  list.total = page.total ?? null
}

/** Adds the next page, and takes over its total. */
export function appendRows<T>(list: Paged<T>, page: ApiEnvelope<T[]>): void {
  list.data.push(...page.data)
  list.total = page.total ?? null
}

/** For lists whose total counts the rows held here, not those on the server. */
export function setLocalRows<T>(list: Paged<T>, rows: readonly T[]): void {
  replaceRows(list.data, rows)
  list.total = list.data.length
}

export function appendLocalRows<T>(list: Paged<T>, rows: readonly T[]): void {
  list.data.push(...rows)
  list.total = list.data.length
}

/** Copies the record's fields into its row; fields that the record lacks stay. Keys may be numbers or texts. */
export function mergeRow<T extends object>(rows: T[], record: Partial<T>, key: keyof T): void {
  for (const row of rows) if (String(row[key]) === String(record[key])) Object.assign(row, record)
}

/** Merges news into the shown record if they are about the same one, and else replaces it. */
export function mergeRecord<T extends object>(shown: T, news: Partial<T>, key: keyof T): T {
  const same = !(key in news) || news[key] === shown[key]
  return same ? { ...shown, ...news } : ({ ...news } as T)
}
