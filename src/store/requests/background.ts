import { captureContext } from './context'
import { hasRunningAction } from './inFlight'

/** For each running task, a function that returns whether its screen is still open. */
const tasks = new Set<() => boolean>()

/**
 * Runs a task that updates the screen although the user has not asked for it. If one of its read requests fails, no
 * error is shown, and the record on the screen stays.
 */
export async function runInBackground(task: () => Promise<unknown>): Promise<void> {
  const isSameScreen = captureContext({ ofScreen: true })
  tasks.add(isSameScreen)
  await task().finally(() => tasks.delete(isSameScreen))
}

/** Whether a read request that starts now belongs to such a task. During an action of the user, it belongs to that. */
export function isInBackground(): boolean {
  return !hasRunningAction() && [...tasks].some((isSameScreen) => isSameScreen())
}
