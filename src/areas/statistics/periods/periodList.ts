import type { HomeTile } from '@/config/roles/homeTiles'
import type { RouteName } from '@/config/routeNames'
import type { ListPayload, ListQuery } from '@/store/types'
import type { Period } from './periods'

export interface Column {
  title: string
  /** A `name` wraps to as many lines as it needs. A `truncatedName` is truncated to one line, for crowded rows. */
  type: 'name' | 'truncatedName' | 'value'
  /** Minimum width of a column of values, or the width of a column of names. */
  width?: string
  /** Field to sort by when the user taps the title. */
  sort?: string
}

export interface Entry {
  cells: readonly (string | number)[]
  /** Text below the name. */
  note?: string
}

/** Totals of a period: a sentence, or values with their units. */
export type Headline = string | readonly (readonly [value: string | number, unit: string])[]

/** A list of a period's statistics, as `KroPeriodStatis` needs it. */
export interface PeriodList {
  title: string
  /** Users need the right to this home tile to see the list. */
  tile: HomeTile
  /** Text for a period without rows. */
  empty: string
  /** Lists to choose from in the menu, including this one. */
  views?: Readonly<Record<string, RouteName>>
  columns: readonly Column[]
  /** Default sort order. It applies when the screen opens, and again after the user has selected a period. */
  sort: string
  query: (period: Period, sort: string) => ListQuery
  refresh: (payload: ListPayload) => Promise<unknown>
  append: (payload: ListPayload) => Promise<unknown>
  /** Number of rows loaded so far, including hidden ones. `total` is the number of all matching rows on the server. */
  loaded: () => number
  total: () => number | undefined
  /** Returns the loaded rows in display format, without the hidden ones. Some lists also return the headline. */
  read: (signal?: AbortSignal) => Promise<{ entries: Entry[]; headline?: Headline }>
  /** Fetches the headline for lists whose `read` does not return it. */
  fetchHeadline?: (period: Period, signal: AbortSignal) => Promise<Headline>
  /** Headline while the values are unknown. */
  placeholderHeadline: Headline
}
