import type { AppVm } from '@/store/appBus'
import { ConflictError } from '@/store/requests/outcome'
import { RequestError } from '@/store/requests/request'
import { Abandoned } from '@/store/requests/context'
import { DebugLog } from '@/util/debugLog'
import { callNextFunc, isActionDone, continueAfterConflict } from '../engine'
import type { FlowOutput, Flow, StepInput, StepParams } from '../types'

/** What a step works with. Outside a flow, nobody has given it anything. */
export type StepContext<Name extends keyof StepInput> = FlowOutput &
  ([Name] extends [never] ? object : Partial<StepInput[Name]>)

interface StepOptions<Params> {
  /**
   * The step's own work, usually one store action. What it writes into `params` reaches the screen. `tip` is false where
   * the user need not know of a failure.
   */
  act(root: AppVm, params: Params, options: { tip: boolean }): unknown
  /**
   * How the flow continues when the work fails; the store has already told the user. What only shows a deed that is done
   * always carries on, in silence.
   */
  onFailure: keyof typeof policies
  /** Notes the failure in the parameters, before the screen is told. */
  failed?(params: Params, flow?: Flow): void
  /** False for a step that needs nothing from the screen. */
  needsInput?: boolean
  /** False for a step that has nothing to hand back after a success. */
  returnsResult?: boolean
}

interface FailurePolicy {
  /** The screen's hook that is told of the failure. */
  notifies?: 'getResult' | 'exceptionHandler'
  continues?: boolean
}

const policies = {
  end: {},
  endAndReport: { notifies: 'getResult' },
  endAndHandOver: { notifies: 'exceptionHandler' },
  reportAndCarryOn: { notifies: 'getResult', continues: true },
  handOverAndCarryOn: { notifies: 'exceptionHandler', continues: true },
  carryOn: { continues: true },
} satisfies Record<string, FailurePolicy>

/** Returned by `act` to end the flow without a failure; the screen gets no result. */
export const STOP = Symbol('stop')

/**
 * Creates a step that asks the screen for its input, does its work, returns the results and runs the next step. A step
 * that needs input says under which name it stands in the flow.
 */
export function step<Name extends keyof StepInput = never>(
  plan: StepOptions<StepContext<Name>>,
): (root: AppVm, flow?: Flow) => Promise<void> {
  return async (root, flow) => {
    const params = (plan.needsInput === false ? paramsOf(flow) : readInput(flow)) as StepContext<Name>
    const onlyShows = isActionDone(flow)
    try {
      if ((await plan.act(root, params, { tip: !onlyShows })) === STOP) return
    } catch (error) {
      if (error instanceof Abandoned) throw error
      if (error instanceof ConflictError) return continueAfterConflict(root, flow)
      if (error instanceof RequestError) params.failure = error
      else DebugLog.log(error)
      plan.failed?.(params, flow)
      const { notifies, continues }: FailurePolicy = policies[plan.onFailure]
      if (flow && notifies) flow[0]?.[notifies]?.(flow)
      return continues || onlyShows ? callNextFunc(root, flow) : undefined
    }
    if (plan.returnsResult !== false) returnResult(flow)
    return callNextFunc(root, flow)
  }
}

/** Lets the screen give the current step its input. */
export function readInput(flow?: Flow): StepParams {
  if (flow) flow[0]?.setParams?.(flow)
  return paramsOf(flow)
}

/** Passes the current step's results to the screen. */
export function returnResult(flow?: Flow): void {
  if (flow) flow[0]?.getResult?.(flow)
}

/** A step that is called outside a flow gets parameters of its own. */
function paramsOf(flow?: Flow): StepParams {
  return flow?.[0]?.params ?? {}
}
