export type Fields = Record<string, unknown>

interface ListReply<T> {
  data: T[]
  total: number
  gatherResult?: Record<string, number>
}

interface ListOptions<T> {
  /** Related records by relation name, for filters such as `PrdTaskProportion@EXISTS`. */
  relations?: Readonly<Record<string, readonly object[]>>
  /** Fields searched for a keyword; all text and number fields if absent. */
  keywordFields?: readonly (keyof T & string)[]
  /** Values that filters compare in place of a row's own fields. */
  getFilterValues?: (row: T) => Partial<T>
  /** Name of the id field, which every row includes even if `select` leaves it out. */
  key?: keyof T & string
}

/** Returns the requested rows of a list, the number of all matches and the sums over them. */
export function listRows<T extends object>(
  rows: readonly T[],
  query: Fields = {},
  options: ListOptions<T> = {},
): ListReply<T> {
  const keyword = toText(query.keyword).trim().toLowerCase()
  const matching = rows.filter(
    (row) =>
      matches({ ...row, ...options.getFilterValues?.(row) }, recordOf(query.filter), options.relations) &&
      (!keyword || textsOf(row, options.keywordFields).some((text) => text.toLowerCase().includes(keyword))),
  )
  const summedFields = listOf(query.gather).map(toText)
  const skip = Number(query.skip) || 0
  const limit = Number(query.limit) || 0
  const page = sortRows(matching, toText(query.sort)).slice(skip, limit > 0 ? skip + limit : undefined)
  return {
    data: page.map((row) => selectFields(row, recordOf(query.select), options.key)),
    total: matching.length,
    ...(summedFields.length > 0 && { gatherResult: sumFields(matching, summedFields) }),
  }
}

/** Returns whether a row meets all conditions of a filter. A condition with an empty list is always met. */
export function matches(row: object, filter: Fields, relations: ListOptions<object>['relations'] = {}): boolean {
  return Object.entries(filter).every(([key, condition]) => {
    if (Array.isArray(condition) && condition.length === 0) return true
    if (key === '$and') return listOf(condition).every((part) => matches(row, recordOf(part), relations))
    if (key === '$or') return listOf(condition).some((part) => matches(row, recordOf(part), relations))

    const [, name = key, operator] = /^(.*?)@(.*)$/.exec(key) ?? []
    const values = valuesAt(row, name)
    switch (operator) {
      case undefined:
        if (isRecord(condition) && '$gt' in condition)
          return values.some((value) => Number(value) > Number(condition.$gt))
        return isOneOf(values, condition)
      case 'NOT IN':
      case '<>':
        return !isOneOf(values, condition)
      case 'BETWEEN':
        return values.some((value) => isBetween(value, listOf(condition)))
      case 'EXISTS':
        return exists(row, name, recordOf(condition), relations)
      case 'NOT EXISTS':
        return !exists(row, name, recordOf(condition), relations)
      default:
        throw new Error(`unknown filter ${key}`)
    }
  })
}

/** Parses a query string. Nested records are JSON text, and lists repeat their key as `key[]`. */
export function readQuery(params: URLSearchParams): Fields {
  const query: Fields = {}
  for (const key of new Set(params.keys())) {
    const values = params.getAll(key).map((text) => (key === 'keyword' ? text : parseNested(text)))
    if (key.endsWith('[]')) query[key.slice(0, -2)] = values
    else query[key] = values[0]
  }
  return query
}

function parseNested(text: string): unknown {
  if (!/^[[{]/.test(text)) return text
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/**
 * Returns whether a row of the relation meets the condition. In the condition, "@field" refers to a field of the outer
 * row, and the names of fields may start with the name of the relation.
 */
function exists(
  row: object,
  relation: string,
  condition: Fields,
  relations: NonNullable<ListOptions<object>['relations']>,
): boolean {
  const resolvedCondition = Object.fromEntries(
    Object.entries(condition).map(([key, value]) => [
      key,
      typeof value === 'string' && value.startsWith('@') ? valuesAt(row, value.slice(1))[0] : value,
    ]),
  )
  return (relations[relation] ?? []).some((related) => matches({ ...related, [relation]: related }, resolvedCondition))
}

function isOneOf(values: unknown[], expected: unknown): boolean {
  const texts = (Array.isArray(expected) ? expected : [expected]).map(toText)
  return values.some((value) => texts.includes(toText(value)))
}

function isBetween(value: unknown, [from, to]: unknown[]): boolean {
  if (toText(value) === '') return false
  return (toText(from) === '' || compare(value, from) >= 0) && (toText(to) === '' || compare(value, to) <= 0)
}

/** Returns all values that a dotted name refers to, also in lists, or `[undefined]` if there are none. */
function valuesAt(row: unknown, name: string): unknown[] {
  const result = name
    .split('.')
    .reduce<unknown[]>((values, part) => values.flatMap((value) => (isRecord(value) ? value[part] : undefined)), [row])
  return result.length > 0 ? result : [undefined]
}

function sortRows<T extends object>(rows: readonly T[], sort: string): T[] {
  const keys = sort.split(',').filter(Boolean)
  return [...rows].sort((one, other) => {
    for (const key of keys) {
      const name = key.replace(/^-/, '')
      const order = compare(valuesAt(one, name)[0], valuesAt(other, name)[0])
      if (order !== 0) return key.startsWith('-') ? -order : order
    }
    return 0
  })
}

/** Compares numbers and dates by value, and everything else as Chinese text. Missing values come first. */
function compare(one: unknown, other: unknown): number {
  const [left, right] = [toText(one), toText(other)]
  if (left === '' || right === '') return Number(left !== '') - Number(right !== '')
  const [a, b] = [toComparableNumber(left), toComparableNumber(right)]
  return Number.isNaN(a) || Number.isNaN(b) ? left.localeCompare(right, 'zh-CN') : a - b
}

function toComparableNumber(text: string): number {
  if (!/^\d{4}-\d\d-\d\d/.test(text)) return Number(text)
  // A time without a UTC offset is in the plant's time zone.
  return Date.parse(/ \d\d:\d\d:\d\d$/.test(text) ? `${text}+08:00` : text)
}

function sumFields(rows: readonly object[], names: string[]): Record<string, number> {
  const sumOf = (name: string): number =>
    rows.reduce(
      (sum, row) => sum + valuesAt(row, name).reduce<number>((part, value) => part + (Number(value) || 0), 0),
      0,
    )
  return Object.fromEntries(names.map((name) => [name, Number(sumOf(name).toFixed(4))]))
}

/** Returns the fields of a row that are 1 in `select`, or the whole row if there are none. */
function selectFields<T extends object>(row: T, select: Fields, key?: string): T {
  const names = Object.keys(select).filter((name) => Number(select[name]) === 1)
  if (names.length === 0) return row
  return Object.fromEntries(Object.entries(row).filter(([name]) => name === key || names.includes(name))) as T
}

function textsOf<T extends object>(row: T, fields?: readonly (keyof T & string)[]): string[] {
  const values: unknown[] = fields ? fields.map((field) => row[field]) : Object.values(row)
  return values.filter((value) => typeof value === 'string' || typeof value === 'number').map(toText)
}

function toText(value: unknown): string {
  return value === undefined || value === null ? '' : String(value)
}

function listOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : []
}

/** Returns an object as it is, and an empty one in place of any other value. */
export function recordOf(value: unknown): Fields {
  return isRecord(value) && !Array.isArray(value) ? value : {}
}

function isRecord(value: unknown): value is Fields {
  return typeof value === 'object' && value !== null
}

/** Returns the given fields of a record. Fields that are undefined are left out, but not those that are null. */
export function pickFields(record: Fields, names: readonly string[]): Fields {
  return Object.fromEntries(names.flatMap((name) => (record[name] === undefined ? [] : [[name, record[name]]])))
}
