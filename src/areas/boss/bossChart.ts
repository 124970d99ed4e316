import { defineChart, type AnalysisChart, type Query } from '@/common/charts/analysis'
import { useBossStore } from '@/store/modules/boss'
import type { ApiActionPayload } from '@/store/types'

type Fetch<A> = (payload: ApiActionPayload) => Promise<A>
type Store = ReturnType<typeof useBossStore>
export type Answers = {
  [N in keyof Store as N extends `fetch${string}` ? N : never]: Store[N] extends Fetch<infer A> ? A : never
}

/** Returns a function that fetches a chart's data. The controls above the chart set the query. */
export function from<N extends keyof Answers>(name: N): (query: Query, signal: AbortSignal) => Promise<Answers[N]> {
  return (data, signal) => (useBossStore()[name] as Fetch<Answers[N]>)({ data, signal })
}

/** Defines a chart that needs only one request. */
export function bossChart<N extends keyof Answers>(name: N, chart: Omit<AnalysisChart<Answers[N]>, 'ask'>) {
  return defineChart({ ...chart, ask: from(name) })
}
