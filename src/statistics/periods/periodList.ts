import type { HomeTile } from '@/config/roles/homeTiles'
import type { RouteName } from '@/config/routeNames'
import type { ListPayload, ListQuery } from '@/store/types'
import type { Period } from './periods'

export interface Column {
  title: string
  /** A name has as many lines as it needs; where it shares a crowded row, it is cut. */
  holds: 'name' | 'cutName' | 'figure'
  /** Absent, it gets a share of the room that the others leave. */
  width?: string
  /** The field that a tap on the title sorts by. */
  sort?: string
}

export interface Entry {
  cells: readonly (string | number)[]
  /** Below the name. */
  note?: string
}

/** What a whole period comes to: a sentence, or figures with their units. */
export type Headline = string | readonly (readonly [figure: string | number, unit: string])[]

/** One of the lists of a period's figures, as the screen that they share needs to know it. */
export interface PeriodList {
  title: string
  /** What leads here from the home, and needs the right. */
  tile: HomeTile
  /** Shown when there is nothing in the period. */
  empty: string
  /** The lists that the menu leads to, this one among them. */
  views?: Readonly<Record<string, RouteName>>
  columns: readonly Column[]
  /** The order of a period that was just chosen. */
  sort: string
  query: (period: Period, sort: string) => ListQuery
  refresh: (payload: ListPayload) => Promise<unknown>
  append: (payload: ListPayload) => Promise<unknown>
  /** How many rows the server has given, whether they are shown or not, and how many it has. */
  loaded: () => number
  total: () => number | undefined
  /** All rows that were loaded, as they are shown; some lists bring the headline, too. */
  read: (signal?: AbortSignal) => Promise<{ entries: Entry[]; headline?: Headline }>
  /** The others ask for it. */
  fetchHeadline?: (period: Period, signal: AbortSignal) => Promise<Headline>
  /** As long as nothing is known. */
  noHeadline: Headline
}
