import type { AppVm } from '@/store/appBus'
import { ConflictError, RequestError } from '@/store/requests/requestError'
import { Abandoned } from '@/store/requests/context'
import { DebugLog } from '@/util/debugLog'
import { callNextFunc, isActionDone, continueAfterConflict } from '../engine'
import type { FlowOutput, Flow, StepInput, StepParams } from '../types'

/** The parameters of a step. All input is optional, because a step can also run without a flow. */
export type StepContext<Name extends keyof StepInput> = FlowOutput &
  ([Name] extends [never] ? object : Partial<StepInput[Name]>)

interface StepOptions<Params> {
  /**
   * Does the step's work, usually one store action. Values that it writes into `params` are passed to the screen. If
   * `tip` is false, a failure shows no message.
   */
  run(root: AppVm, params: Params, options: { tip: boolean }): unknown
  /**
   * How the flow continues after a failure. The store has already shown the error. If only display steps remain after
   * the flow's action, they always continue, without a message.
   */
  onFailure: keyof typeof policies
  /** Writes the failure into the parameters before the screen is notified. */
  handleFailure?(params: Params, flow?: Flow): void
  /**
   * True for a display step: it only updates the screen that started the flow, or goes back to the previous one. After
   * the flow's action, it is skipped if the user has left that screen.
   */
  isDisplayStep?: boolean
  /** False if the step needs no input from the screen. */
  needsInput?: boolean
  /** False if the step has no result for the screen. */
  returnsResult?: boolean
}

interface FailurePolicy {
  /** The hook of the screen that is called after a failure. */
  notifies?: 'getResult' | 'exceptionHandler'
  continues?: boolean
}

const policies = {
  end: {},
  endWithResult: { notifies: 'getResult' },
  endWithException: { notifies: 'exceptionHandler' },
  continueWithResult: { notifies: 'getResult', continues: true },
  continueWithException: { notifies: 'exceptionHandler', continues: true },
  continue: { continues: true },
} satisfies Record<string, FailurePolicy>

/** Returned by `run` to end the flow without a failure; the screen gets no result. */
export const STOP = Symbol('stop')

/**
 * Creates a step that reads its input from the screen, does its work, returns the results and runs the next step.
 * `Name` is the step's name in `StepInput`, or omitted if it needs no input.
 */
export function step<Name extends keyof StepInput = never>(
  options: StepOptions<StepContext<Name>>,
): (root: AppVm, flow?: Flow) => Promise<void> {
  const run = async (root: AppVm, flow?: Flow) => {
    const params = (options.needsInput === false ? paramsOf(flow) : readInput(flow)) as StepContext<Name>
    const isAfterAction = isActionDone(flow)
    try {
      if ((await options.run(root, params, { tip: !isAfterAction })) === STOP) return
    } catch (error) {
      if (error instanceof Abandoned) throw error
      if (error instanceof ConflictError) return continueAfterConflict(root, flow)
      if (error instanceof RequestError) params.failure = error
      else DebugLog.log(error)
      options.handleFailure?.(params, flow)
      const { notifies, continues }: FailurePolicy = policies[options.onFailure]
      if (flow && notifies) flow[0]?.[notifies]?.(flow)
      return continues || isAfterAction ? callNextFunc(root, flow) : undefined
    }
    if (options.returnsResult !== false) returnResult(flow)
    return callNextFunc(root, flow)
  }
  return Object.assign(run, { isDisplayStep: options.isDisplayStep })
}

/** Gets the current step's input from the screen. */
export function readInput(flow?: Flow): StepParams {
  if (flow) flow[0]?.setParams?.(flow)
  return paramsOf(flow)
}

/** Passes the current step's results to the screen. */
export function returnResult(flow?: Flow): void {
  if (flow) flow[0]?.getResult?.(flow)
}

/** Returns the current step's parameters, or new ones outside a flow. */
function paramsOf(flow?: Flow): StepParams {
  return flow?.[0]?.params ?? {}
}
