import { DebugLog } from '@/util/debugLog'
import { startFuncList, type FlowResult } from './engine'
import type { EventName } from './eventNames'
import type { FlowOutput, Flow, FlowTemplate, StepInput } from './types'

/** Gives the steps of a flow their input, each when its turn comes; it may use what earlier steps have found. */
export type FlowInput<Template extends FlowTemplate> = {
  [Name in Template[number] & keyof StepInput]?: (found: Readonly<FlowOutput>) => StepInput[Name]
}

/** Called in mid-flow, after the success or the failure of the named steps. */
type StepHooks = Partial<Record<EventName, (found: FlowOutput) => void>>

/** Runs a flow, and returns what came of it and what its steps have found. */
export async function runFlow<Template extends FlowTemplate>(
  template: Template,
  input: FlowInput<Template> = {},
  hooks: StepHooks = {},
): Promise<FlowResult & { found: FlowOutput }> {
  const found: FlowOutput = {}
  const inputs: Partial<Record<EventName, (found: FlowOutput) => object>> = input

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
        if (flow[0]) Object.assign(flow[0].params, inputs[flow[0].id]?.(found))
        return flow
      },
      mGetResult: gather,
      mExceptionHandler: (flow) => void gather(flow),
    },
    template,
  )
  return { ...end, found }
}
