import { h, type Component, type FunctionalComponent } from 'vue'
import AnalysisPanel from './AnalysisPanel.vue'
import type { Drawing } from './drawings'

/**
 * A chart with its controls, as shown on the analysis pages. To add one:
 *
 * 1. Define its controls, the request for its data, and the function `draw`. Export `defineChart({ … })` under the
 *    chart's name. `src/areas/boss/sales.ts` has examples: charts with data from the boss store use
 *    `bossChart('fetchX', { … })`, which adds the request. `bossRequest('fetchX')` loads the names for a picker.
 * 2. Write `draw` as a pure function. It assigns the values to positions on the axis with `byPosition` or `byDate`
 *    (periods.ts) and passes them to `seriesDrawing` or `pieDrawing` (drawings.ts).
 * 3. Set the position and title of a chart on the boss's pages in `src/areas/boss/kinds.ts`. The names of these charts
 *    begin with `Comp`, and their files are listed in `registry.ts`.
 *
 * The panel does the rest: it ignores responses to earlier choices, offers a retry after a failure, draws a chart only
 * when it is in view, and hides old data after a new choice. To show other content than a chart, such as a table of
 * values, write a component that uses the default slot of `AnalysisPanel`.
 */
export interface AnalysisChart<Data> extends PanelConfig<Data> {
  draw: (response: Data, query: Query) => Drawing
  /** Height of the plot in pixels; 160 by default. */
  height?: number
  /** Number of lines that the text above the plot needs on a phone, in addition to its main value; 1 by default. */
  lines?: number
  /** Reserves no space above the plot, because the chart has neither a legend nor a text there. */
  bare?: boolean
  /** More charts of the same data. */
  more?: readonly { title: string; draw: AnalysisChart<Data>['draw'] }[]
}

export interface PanelConfig<Data> {
  /** Shown above the controls, such as "按年:". */
  caption?: string
  /** Rows of controls above the chart, at most one of them a picker. The user's choices in them are the query. */
  controls?: readonly (TabRow | PickerRow)[]
  /** Initial choices for controls in the `controls` slot. */
  initialQuery?: Query
  load: (query: Query, signal: AbortSignal) => Promise<Data>
}

/** The chosen values, by the `key` of their row. */
export type Query = Readonly<Record<string, string>>

export interface TabRow {
  key: string
  tabs: readonly { title: string; value: string }[]
  /** The initial choice, if it is not the first tab. */
  initialValue?: string
}

/** A picker for one name, initially the first one. The names are loaded before the chart's data. */
export interface PickerRow {
  key: string
  label: string
  placeholder?: string
  names: (query: Query, signal: AbortSignal) => Promise<readonly (string | number)[]>
  /** Adds "全部" before the names. It is sent as an empty string. */
  all?: boolean
  /** The names depend on the other controls, so each choice loads them again. */
  dependsOnOthers?: boolean
  /** The row is hidden when there are no names. */
  optional?: boolean
}

export function defineChart<Data>(chart: AnalysisChart<Data>): FunctionalComponent<{ title?: string }> {
  return ({ title }) => h(AnalysisPanel as Component, { chart, title })
}
