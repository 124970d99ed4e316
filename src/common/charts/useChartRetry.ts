import { inject, onScopeDispose, provide } from 'vue'

interface Chart {
  failed: () => boolean
  load: () => unknown
}

const key = Symbol('charts of a page')

/** Lets all charts below this component be tried again together. */
export function provideChartRetry(): void {
  provide(key, new Set<Chart>())
}

/** Loads a chart again, and with it all others of its page that have failed, because one bad line fails them all. */
export function useChartRetry(chart: Chart): () => Promise<unknown> {
  const charts = inject(key, new Set<Chart>())
  charts.add(chart)
  onScopeDispose(() => charts.delete(chart))
  return () => Promise.all([...charts].filter(({ failed }) => failed()).map(({ load }) => load()))
}
