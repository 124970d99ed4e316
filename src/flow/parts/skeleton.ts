import type { AppVm } from '@/store/appBus'
import { MovedOn } from '@/store/requests/sent'
import { RequestError } from '@/store/requests/request'
import { Abandoned } from '@/store/requests/waiting'
import { DebugLog } from '@/util/debugLog'
import { callNextFunc, isDone, leadBack } from '../engine'
import type { Findings, Flow, StepInput, StepParams } from '../types'

/** What a step works with. Outside a flow, nobody has given it anything. */
export type Given<Name extends keyof StepInput> = Findings &
  ([Name] extends [never] ? object : Partial<StepInput[Name]>)

interface StepPlan<Params> {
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
  asks?: boolean
  /** False for a step that has nothing to hand back after a success. */
  reports?: boolean
}

interface FailurePolicy {
  /** The screen's hook that is told of the failure. */
  tells?: 'getResult' | 'exceptionHandler'
  goesOn?: boolean
}

const policies = {
  end: {},
  endAndReport: { tells: 'getResult' },
  endAndHandOver: { tells: 'exceptionHandler' },
  reportAndCarryOn: { tells: 'getResult', goesOn: true },
  handOverAndCarryOn: { tells: 'exceptionHandler', goesOn: true },
  carryOn: { goesOn: true },
} satisfies Record<string, FailurePolicy>

/** Returned by `act` to end the flow without a failure; the screen gets no result. */
export const STOP = Symbol('stop')

/**
 * Creates a step that asks the screen for its input, does its work, returns the results and runs the next step. A step
 * that needs input says under which name it stands in the flow.
 */
export function step<Name extends keyof StepInput = never>(
  plan: StepPlan<Given<Name>>,
): (root: AppVm, flow?: Flow) => Promise<void> {
  return async (root, flow) => {
    const params = (plan.asks === false ? paramsOf(flow) : ask(flow)) as Given<Name>
    const onlyShows = isDone(flow)
    try {
      if ((await plan.act(root, params, { tip: !onlyShows })) === STOP) return
    } catch (error) {
      if (error instanceof Abandoned) throw error
      if (error instanceof MovedOn) return leadBack(root, flow)
      if (error instanceof RequestError) params.failure = error
      else DebugLog.log(error)
      plan.failed?.(params, flow)
      const { tells, goesOn }: FailurePolicy = policies[plan.onFailure]
      if (flow && tells) flow[0]?.[tells]?.(flow)
      return goesOn || onlyShows ? callNextFunc(root, flow) : undefined
    }
    if (plan.reports !== false) handBack(flow)
    return callNextFunc(root, flow)
  }
}

/** Lets the screen give the current step its input. */
export function ask(flow?: Flow): StepParams {
  if (flow) flow[0]?.setParams?.(flow)
  return paramsOf(flow)
}

/** Passes the current step's results to the screen. */
export function handBack(flow?: Flow): void {
  if (flow) flow[0]?.getResult?.(flow)
}

/** A step that is called outside a flow gets parameters of its own. */
function paramsOf(flow?: Flow): StepParams {
  return flow?.[0]?.params ?? {}
}
