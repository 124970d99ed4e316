import { h, type Component, type FunctionalComponent } from 'vue'
import AnalysisPanel from './AnalysisPanel.vue'
import type { Drawing } from './drawings'

/**
 * A chart with its controls, as the analysis pages stack them. To add one:
 *
 * 1. Say what can be chosen (`controls`), what is asked for (`ask`) and how the answer is drawn (`draw`), and export
 *    `defineChart({ … })` under the chart's name; `src/areas/boss/sales.ts` is the example. Charts of the boss's store say
 *    `bossChart('fetchX', { … })`, which fills in `ask`, and take the names of a picker with `from('fetchX')`.
 * 2. `draw` is a pure function. It puts the figures in their places with `byPosition` or `byDate` (periods.ts) and
 *    gives them to `seriesDrawing` or `pieDrawing` (drawings.ts).
 * 3. Charts of the boss's analyses get their place and their title in `src/areas/boss/kinds.ts`.
 *
 * The panel does the rest: the newest choice wins, a failure is said and can be tried again, nothing is drawn before
 * it is seen, and earlier figures never stand under a new choice. Figures that are no chart, such as tiles, take the
 * slot of an `AnalysisPanel` in a component of their own.
 */
export interface AnalysisChart<A> extends Question<A> {
  draw: (answer: A, query: Query) => Drawing
  /** Height of the plot in pixels; 160 by default. */
  height?: number
  /** Lines that the figures below the main one take on a phone; one by default. */
  lines?: number
  /** There is neither a legend nor a text above the plot, so no room is kept for them. */
  bare?: boolean
  /** Further drawings of the same answer. */
  more?: readonly { title: string; draw: AnalysisChart<A>['draw'] }[]
}

export interface Question<A> {
  /** Shown above the controls, such as "按年:". */
  caption?: string
  /** Rows above the figures, in their order. The choices in them make up the query. */
  controls?: readonly (TabRow | PickerRow)[]
  /** First choices of controls that the chart brings itself. */
  start?: Query
  ask: (query: Query, signal: AbortSignal) => Promise<A>
}

/** The chosen values by the keys of their rows. */
export type Query = Readonly<Record<string, string>>

export interface TabRow {
  key: string
  tabs: readonly { title: string; value: string }[]
  /** The first choice, if it is not the first tab. */
  first?: string
}

/** A choice of one name, at first the first one. The names are loaded before the figures. */
export interface PickerRow {
  key: string
  label: string
  placeholder?: string
  names: (query: Query, signal: AbortSignal) => Promise<readonly (string | number)[]>
  /** Offers "全部" before the names, which is sent as an empty text. */
  all?: boolean
  /** The names depend on the other rows, so each choice loads them again. */
  anew?: boolean
  /** The row is hidden when there are no names. */
  optional?: boolean
}

export function defineChart<A>(chart: AnalysisChart<A>): FunctionalComponent<{ title?: string }> {
  return ({ title }) => h(AnalysisPanel as Component, { chart, title })
}
