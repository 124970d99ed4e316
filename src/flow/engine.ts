import { AppBus, type AppVm } from '@/store/appBus'
import type { RequestError } from '@/store/requests/requestError'
import { Abandoned, currentScreen, Cancelled } from '@/store/requests/context'
import { currentSession } from '@/store/session/session'
import { DebugLog } from '@/util/debugLog'
import { EventNames, type EventName } from './eventNames'
import type { Flow, FlowStep, FlowTemplate, StepHook } from './types'

/** Hooks that a screen may offer to the steps of its flows. */
interface FlowOwner {
  mSetParams?: StepHook
  mGetResult?: StepHook
  mExceptionHandler?: (flow: Flow) => void
}

/** A step works on the flow's first entry, and continues the flow with `callNextFunc`. */
export type StepFunction = (root: AppVm, flow: Flow) => Promise<void> | void
export type StepFunctions = Partial<Record<EventName, StepFunction>>

export interface FlowResult {
  /** The step that ended the flow; undefined when the flow ran to its end. */
  stoppedAt?: EventName
  /** The error of the step's request. Undefined if the step stopped for another reason. */
  failure?: RequestError
  /** Another user has already changed the record. The user has been told, and the flow has led them back. */
  hasConflict?: true
}

/** Steps that only update the screen that started the flow, or the previous one. */
const DISPLAY_STEPS: readonly EventName[] = [
  EventNames.eRouterBack,
  EventNames.eFetchOrderInfoByOID,
  EventNames.eFetchOrderInfoListByOIDs,
  EventNames.eFetchOrderSequences,
  EventNames.eFetchProjectByOID,
  EventNames.eFetchWaybillInfo,
  EventNames.eRefreshMessageByOID,
  EventNames.eFetchAlterHistory,
  EventNames.eAppendAlterHistory,
  EventNames.eBeginGetCustomerProjects,
  EventNames.eFetchCustomerManagerProject,
  EventNames.eFetchCustomerWorkerProject,
  EventNames.eFinishGetCustomerProjects,
]

let steps: StepFunctions = {}
interface Progress {
  screen: number
  /** True once the flow has done more than load data for its screen. */
  hasActed: boolean
  hasConflict?: true
}

const running = new WeakMap<Flow, Progress>()

/** Sets the functions of all steps. Called once, before any flow starts. */
export function registerEvents(registry: StepFunctions): void {
  steps = registry
}

/**
 * Runs the steps of the template. Resolves when the flow has ended, even if a step failed. Rejects with `Abandoned` if
 * the session has ended, or if the user has left the screen before the flow changed anything.
 */
export async function startFuncList(owner: FlowOwner, template: FlowTemplate): Promise<FlowResult> {
  const session = currentSession()
  const flow: Flow = template.map((id) => ({
    id,
    funcName: id,
    params: {},
    setParams: owner.mSetParams ?? null,
    getResult: owner.mGetResult ?? null,
    exceptionHandler: owner.mExceptionHandler ?? null,
  }))
  const progress: Progress = { screen: currentScreen(), hasActed: false }
  running.set(flow, progress)
  try {
    await runNextStep(AppBus.vm, flow)
  } catch (error) {
    if (error instanceof Cancelled) return { stoppedAt: flow[0]?.id }
    if (!(error instanceof Abandoned)) DebugLog.log(error)
    else if (session !== currentSession() || !progress.hasActed) throw error
    else return {}
  }
  const { hasConflict } = progress
  return flow[0] ? { stoppedAt: flow[0].id, failure: flow[0].params.failure } : { hasConflict }
}

/** Returns whether the flow has done its work, so that the remaining steps only display the result. */
export function isActionDone(flow?: Flow): boolean {
  return Boolean(flow && running.get(flow)?.hasActed && flow.every(isDisplayStep))
}

/** Continues the flow after another user has changed the record. The remaining steps only lead the user back. */
export function continueAfterConflict(root: AppVm, flow?: Flow): Promise<void> {
  const progress = flow && running.get(flow)
  if (progress) progress.hasConflict = true
  return callNextFunc(root, flow)
}

/** Ends the current step and runs the next one. Does nothing for a step that was called outside a flow. */
export async function callNextFunc(root: AppVm, flow?: Flow): Promise<void> {
  if (!flow) return
  const done = flow.shift()
  const progress = running.get(flow)
  if (progress && done && !isDisplayStep(done)) progress.hasActed = true
  if (progress && progress.screen !== currentScreen() && flow.length && flow.every(isDisplayStep)) throw new Abandoned()
  await runNextStep(root, flow)
}

async function runNextStep(root: AppVm, flow: Flow): Promise<void> {
  const step = flow[0]
  if (!step) return
  DebugLog.log(step.id)
  await steps[step.funcName]?.(root, flow)
}

function isDisplayStep({ id }: FlowStep): boolean {
  return DISPLAY_STEPS.includes(id)
}
