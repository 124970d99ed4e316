import { AppBus, type AppVm } from '@/store/appBus'
import type { RequestError } from '@/store/requests/requestError'
import { Abandoned, currentScreen, Cancelled } from '@/store/requests/context'
import { currentSession } from '@/store/session/session'
import { DebugLog } from '@/util/debugLog'
import type { EventName } from './eventNames'
import type { Flow, FlowStep, FlowTemplate, StepHook } from './types'

/** Optional functions of the screen that runs a flow. Steps call them to get input and to return results. */
interface FlowOwner {
  mSetParams?: StepHook
  mGetResult?: StepHook
  mExceptionHandler?: (flow: Flow) => void
}

export interface StepFunction {
  /** Runs the step. The flow's first entry has its parameters. `callNextFunc` runs the next step. */
  (root: AppVm, flow: Flow): Promise<void> | void
  /** The option of `step` with this name. */
  isDisplayStep?: boolean
}
export type StepFunctions = Partial<Record<EventName, StepFunction>>

export interface FlowResult {
  /**
   * The step at which the flow stopped. Undefined if all steps have run, or if the remaining ones were skipped because
   * the user had left the screen.
   */
  stoppedAt?: EventName
  /** The error of the step's request. Undefined if the step stopped for another reason. */
  failure?: RequestError
  /** Another user has changed the record first. The user has been told, and the remaining steps have run. */
  hasConflict?: true
}

let steps: StepFunctions = {}

interface Progress {
  screen: number
  /** True once the flow has done more than load data for its screen. */
  hasActed: boolean
  hasConflict?: true
}

const progressByFlow = new WeakMap<Flow, Progress>()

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
  progressByFlow.set(flow, progress)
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
  return Boolean(flow && progressByFlow.get(flow)?.hasActed && flow.every(isDisplayStep))
}

/** Continues the flow after another user has changed the record. The remaining steps reload it or go back. */
export function continueAfterConflict(root: AppVm, flow?: Flow): Promise<void> {
  const progress = flow && progressByFlow.get(flow)
  if (progress) progress.hasConflict = true
  return callNextFunc(root, flow)
}

/** Ends the current step and runs the next one. Does nothing for a step that was called outside a flow. */
export async function callNextFunc(root: AppVm, flow?: Flow): Promise<void> {
  if (!flow) return
  const finishedStep = flow.shift()
  const progress = progressByFlow.get(flow)
  if (progress && finishedStep && !isDisplayStep(finishedStep)) progress.hasActed = true
  if (progress && progress.screen !== currentScreen() && flow.length && flow.every(isDisplayStep)) throw new Abandoned()
  await runNextStep(root, flow)
}

async function runNextStep(root: AppVm, flow: Flow): Promise<void> {
  const step = flow[0]
  if (!step) return
  DebugLog.log(step.id)
  await steps[step.funcName]?.(root, flow)
}

function isDisplayStep({ funcName }: FlowStep): boolean {
  return steps[funcName]?.isDisplayStep ?? false
}
