import { onScopeDispose } from 'vue'
import { getCopy, isSame } from '@/util/values'

/** Functions that read the user's input on the current screen. */
const parts = new Set<() => unknown>()

/**
 * Tracks input, so that `confirmUnchanged` can stop a request if the user has edited the input since their tap. Forms
 * and pictures are tracked automatically.
 */
export function useTrackedInput(read: () => unknown): void {
  parts.add(read)
  onScopeDispose(() => parts.delete(read))
}

/** Returns a function that tells whether all tracked input is still the same as now. */
export function snapshotTrackedInput(): () => boolean {
  const marked = [...parts].map((read) => ({ read, was: getCopy(read()) }))
  return () => marked.every(({ read, was }) => isSame(read(), was))
}
