import { DebugLog } from '@/util/debugLog'
import { startFuncList, type FlowEnd } from './engine'
import type { EventName } from './eventNames'
import type { Flow, StepParams } from './types'

/** Called in mid-flow, after the success or the failure of the named steps. */
type StepHooks = Partial<Record<EventName, (params: StepParams) => void>>

/**
 * Runs a flow, and returns how it ended and what its steps have found. `params` supplies the input of each step, and
 * may use what earlier steps have found.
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
      // An error in the screen's hook does not stop the flow.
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
