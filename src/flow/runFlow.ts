import { DebugLog } from '@/util/debugLog'
import { startFuncList, type FlowEnd } from './engine'
import type { EventName } from './eventNames'
import type { Flow, StepParams } from './types'

/** What has to happen in mid-flow, by step: after its success, or when it failed. */
type StepHooks = Partial<Record<EventName, (params: StepParams) => void>>

/**
 * Runs a flow and tells how it ended and what its steps found. Each step that needs something gets it from
 * `params`, which may look at what the steps before have found.
 */
export async function runFlow(
  template: Readonly<Flow>,
  params: (found: Readonly<StepParams>) => StepParams = () => ({}),
  hooks: StepHooks = {},
): Promise<FlowEnd & { found: StepParams }> {
  const found: StepParams = {}

  function gather(flow: Flow): Flow {
    const step = flow[0]
    if (!step) return flow
    Object.assign(found, step.params)
    try {
      hooks[step.id]?.(step.params)
    } catch (error) {
      // The flow goes on, whatever the screen makes of its news.
      DebugLog.log(error)
    }
    return flow
  }

  const end = await startFuncList(
    {
      mSetParams(flow) {
        if (flow[0]) Object.assign(flow[0].params, params(found))
        return flow
      },
      mGetResult: gather,
      mExceptionHandler: (flow) => void gather(flow),
    },
    template,
  )
  return { ...end, found }
}
