import { DebugLog } from '@/util/debugLog'
import { startFuncList, type FlowEnd, type FlowOwner } from './engine'
import type { EventName } from './eventNames'
import type { Flow, StepParams } from './types'

interface FlowAnswers {
  /** What the screen gives a step when it asks. */
  params?: Partial<Record<EventName, () => StepParams>>
  /** What the screen does with a step's result. */
  results?: Partial<Record<EventName, (params: StepParams) => unknown>>
  /** How the screen gets ready for another try. */
  failures?: Partial<Record<EventName, (params: StepParams) => unknown>>
}

/**
 * Turns a screen's answers into the hooks that steps call. `start` settles when the flow is over,
 * together with the flows that its results started.
 */
export function useFlow(answers: FlowAnswers): { start(template: Readonly<Flow>): Promise<FlowEnd> } {
  return {
    async start(template) {
      const following: Promise<unknown>[] = []
      // What fails here has told the user already, and must not keep the screen waiting.
      const follow = (answer: unknown) => void following.push(Promise.resolve(answer).catch(DebugLog.log))
      const end = await startFuncList(hooks(answers, follow), template)
      await Promise.all(following)
      return end
    },
  }
}

function hooks(answers: FlowAnswers, follow: (answer: unknown) => void): FlowOwner {
  return {
    mSetParams(flow) {
      const step = flow[0]
      if (step) Object.assign(step.params, answers.params?.[step.id]?.())
      return flow
    },
    mGetResult(flow) {
      const step = flow[0]
      if (step) follow(answers.results?.[step.id]?.(step.params))
      return flow
    },
    mExceptionHandler(flow) {
      const step = flow[0]
      if (step) follow(answers.failures?.[step.id]?.(step.params))
    },
  }
}
