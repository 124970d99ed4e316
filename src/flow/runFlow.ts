import { DebugLog } from '@/util/debugLog'
import { startFuncList, type FlowResult } from './engine'
import type { EventName } from './eventNames'
import type { FlowOutput, Flow, FlowTemplate, StepInput } from './types'

/**
 * Functions that return the input of each step. They are called just before their step, with the results of earlier
 * steps.
 */
export type FlowInput<Template extends FlowTemplate> = {
  [Name in Template[number] & keyof StepInput]?: (results: Readonly<FlowOutput>) => StepInput[Name]
}

/** Functions that are called when the named step returns its result or reports a failure. Not every step does. */
type StepHooks = Partial<Record<EventName, (results: FlowOutput) => void>>

/** Runs a flow. Returns how it ended, and the results of its steps. */
export async function runFlow<Template extends FlowTemplate>(
  template: Template,
  input: FlowInput<Template> = {},
  hooks: StepHooks = {},
): Promise<FlowResult & { results: FlowOutput }> {
  const results: FlowOutput = {}
  const inputs: Partial<Record<EventName, (results: FlowOutput) => object>> = input

  function collectResults(flow: Flow): Flow {
    const step = flow[0]
    if (!step) return flow
    Object.assign(results, step.params)
    try {
      hooks[step.id]?.(step.params)
    } catch (error) {
      // An error in the screen's hook does not stop the flow.
      DebugLog.log(error)
    }
    return flow
  }

  const flowResult = await startFuncList(
    {
      mSetParams(flow) {
        if (flow[0]) Object.assign(flow[0].params, inputs[flow[0].id]?.(results))
        return flow
      },
      mGetResult: collectResults,
      mExceptionHandler: (flow) => void collectResults(flow),
    },
    template,
  )
  return { ...flowResult, results }
}
