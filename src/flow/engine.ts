import { AppBus, type AppVm } from '@/store/appBus'
import { Abandoned } from '@/store/wanted'
import { DebugLog } from '@/util/debugLog'
import { getCopy } from '@/util/values'
import type { EventName } from './eventNames'
import type { Flow, StepHook } from './types'

/** What a screen may offer to the steps of the flows that it starts. */
export interface FlowOwner {
  mSetParams?: StepHook
  mGetResult?: StepHook
  mExceptionHandler?: (flow: Flow) => void
}

/** A step works on the first entry of the flow; to go on, it ends with `callNextFunc`. */
export type StepFunction = (root: AppVm, flow: Flow) => Promise<void> | void

export interface FlowEnd {
  /** True when the last step went on, false when a step ended the flow. */
  completed: boolean
  /** The step that ended it. */
  stoppedAt?: EventName
}

const steps = new Map<EventName, StepFunction>()

/** Binds the step library; done once, before any flow starts. */
export function registerEvents(registry: readonly { id: EventName; func: StepFunction }[]): void {
  steps.clear()
  registry.forEach(({ id, func }) => steps.set(id, func))
}

/** Runs a copy of the template for the screen and settles when the flow is over, however it ended. */
export async function startFuncList(owner: FlowOwner, template: Readonly<Flow>): Promise<FlowEnd> {
  const flow: Flow = getCopy(template).map((step) => ({
    ...step,
    setParams: owner.mSetParams ?? null,
    getResult: owner.mGetResult ?? null,
    exceptionHandler: owner.mExceptionHandler ?? null,
  }))
  try {
    await runFirst(AppBus.vm, flow)
  } catch (error) {
    if (!(error instanceof Abandoned)) DebugLog.log(error)
  }
  return flow[0] ? { completed: false, stoppedAt: flow[0].id } : { completed: true }
}

/** Finishes the current step and runs the next one. A step called outside a flow has none. */
export async function callNextFunc(root: AppVm, flow?: Flow): Promise<void> {
  if (!flow) return
  flow.shift()
  await runFirst(root, flow)
}

async function runFirst(root: AppVm, flow: Flow): Promise<void> {
  const step = flow[0]
  if (!step) return
  DebugLog.log(step.id)
  await steps.get(step.funcName)?.(root, flow)
}
