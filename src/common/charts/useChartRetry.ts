import { inject, onScopeDispose, provide } from 'vue'

interface Chart {
  failed: () => boolean
  load: () => unknown
}

const key = Symbol('charts of a page')

/** Makes all failed charts inside this component reload when the user retries one of them. */
export function provideChartRetry(): void {
  provide(key, new Set<Chart>())
}

/** Returns a function that reloads all failed charts of the page, because a network error usually affects them all. */
export function useChartRetry(chart: Chart): () => Promise<unknown> {
  const charts = inject(key, new Set<Chart>())
  charts.add(chart)
  onScopeDispose(() => charts.delete(chart))
  return () => Promise.all([...charts].filter(({ failed }) => failed()).map(({ load }) => load()))
}
