import { defineAsyncComponent, type Component } from 'vue'
import * as group from './group/companyCharts'
import * as groupPerVolume from './group/perVolumeCharts'
import * as prices from './prices'
import * as production from './production'
import * as profit from './profit'
import * as purchase from './purchase'
import * as quality from './quality'
import * as risk from './risk'
import * as riskRecords from './riskRecords'
import * as sales from './sales'
import * as staff from './staff'

const exported = {
  ...sales,
  ...production,
  ...quality,
  ...purchase,
  ...risk,
  ...riskRecords,
  ...profit,
  ...prices,
  ...staff,
  ...group,
  ...groupPerVolume,
  // `Com1` and `Com2` appear only if the kind of analysis is missing or unknown. They load on demand, because their
  // zoom feature takes more code than all other charts.
  Com1: defineAsyncComponent(async () => (await import('./placeholders')).Com1),
  Com2: defineAsyncComponent(async () => (await import('./placeholders')).Com2),
}

export type ChartName = Extract<keyof typeof exported, `Com${string}`>

/** All charts that an analysis can show. `kinds.ts` doesn't use some of them yet. */
export const AnalysisComponentRegistry: Record<ChartName, Component> = exported
