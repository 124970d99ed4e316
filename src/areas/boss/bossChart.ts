import { defineChart, type AnalysisChart, type Query } from '@/common/charts/analysis'
import { useBossStore } from '@/store/modules/boss'
import type { ApiActionPayload } from '@/store/types'

type Fetch<A> = (payload: ApiActionPayload) => Promise<A>
type Store = ReturnType<typeof useBossStore>
export type BossResponses = {
  [N in keyof Store as N extends `fetch${string}` ? N : never]: Store[N] extends Fetch<infer A> ? A : never
}

/**
 * Returns a function that calls an action of the boss store. Its first argument is the query of the request, usually the
 * values that the user has selected above the chart.
 */
export function bossRequest<N extends keyof BossResponses>(
  name: N,
): (query: Query, signal: AbortSignal) => Promise<BossResponses[N]> {
  return (data, signal) => (useBossStore()[name] as Fetch<BossResponses[N]>)({ data, signal })
}

/** Defines a chart of the data that a single action of the boss store returns. */
export function bossChart<N extends keyof BossResponses>(
  name: N,
  chart: Omit<AnalysisChart<BossResponses[N]>, 'load'>,
) {
  return defineChart({ ...chart, load: bossRequest(name) })
}
