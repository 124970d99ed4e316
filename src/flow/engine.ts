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
  /** Why the step has failed, if it had asked the service. */
  failure?: RequestError
  /** Somebody else was faster, so a step had nothing to do any more. The user knows, and the flow has led him back. */
  hasConflict?: true
}

/** Steps that only show something on the screen that started the flow, or on the one behind it. */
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
  /** The flow has done more than load data for its screen. */
  hasActed: boolean
  hasConflict?: true
}

const running = new WeakMap<Flow, Progress>()

/** Sets the library of steps; called once, before any flow starts. */
export function registerEvents(registry: StepFunctions): void {
  steps = registry
}

/**
 * Runs the steps of the template, and resolves when the flow is over, however it ended. Rejects with `Abandoned` when the
 * user left the screen before the flow had done anything.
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

/** Whether the user's deed is done, so that the rest of the flow only shows it. */
export function isActionDone(flow?: Flow): boolean {
  return Boolean(flow && running.get(flow)?.hasActed && flow.every(isDisplayStep))
}

/** Goes on after somebody else has moved the record on: the steps that follow only lead the user back. */
export function continueAfterConflict(root: AppVm, flow?: Flow): Promise<void> {
  const progress = flow && running.get(flow)
  if (progress) progress.hasConflict = true
  return callNextFunc(root, flow)
}

/** Ends the current step and runs the next one. For a step that was called outside a flow, it does nothing. */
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
