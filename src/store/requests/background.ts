import { captureContext } from './context'
import { hasRunningAction } from './inFlight'

/** For each running task, a function that returns whether its screen is still open. */
const tasks = new Set<() => boolean>()

/**
 * Runs a task that updates the screen although the user has not asked for it. If one of its read requests fails, the
 * data on the screen stays. An error is shown only if there was no response, because the user may rely on old data.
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
