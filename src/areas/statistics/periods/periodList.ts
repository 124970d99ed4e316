import type { HomeTile } from '@/config/roles/homeTiles'
import type { RouteName } from '@/config/routeNames'
import type { ListPayload, ListQuery } from '@/store/types'
import type { Period } from './periods'

export interface Column {
  title: string
  /** A `name` takes as many lines as it needs; a `cutName` is cut to one line, for crowded rows. */
  holds: 'name' | 'cutName' | 'figure'
  /** Least width of a column of figures, or the width of a column of names. */
  width?: string
  /** Field that a tap on the title sorts by. */
  sort?: string
}

export interface Entry {
  cells: readonly (string | number)[]
  /** Text below the name. */
  note?: string
}

/** Sums of a whole period: a sentence, or figures with their units. */
export type Headline = string | readonly (readonly [figure: string | number, unit: string])[]

/** A list of a period's figures, as the screen that all these lists share needs it. */
export interface PeriodList {
  title: string
  /** The tile that leads here from the home; users need its right. */
  tile: HomeTile
  /** Text for a period without rows. */
  empty: string
  /** Lists that the menu offers, including this one. */
  views?: Readonly<Record<string, RouteName>>
  columns: readonly Column[]
  /** Order of the rows when a period has just been chosen. */
  sort: string
  query: (period: Period, sort: string) => ListQuery
  refresh: (payload: ListPayload) => Promise<unknown>
  append: (payload: ListPayload) => Promise<unknown>
  /** Number of rows that the server has sent, including hidden ones; `total` is how many it has. */
  loaded: () => number
  total: () => number | undefined
  /** Returns all loaded rows as they are shown; some lists also return the headline. */
  read: (signal?: AbortSignal) => Promise<{ entries: Entry[]; headline?: Headline }>
  /** Fetches the headline for lists whose `read` does not return it. */
  fetchHeadline?: (period: Period, signal: AbortSignal) => Promise<Headline>
  /** Headline while the figures are unknown. */
  noHeadline: Headline
}
