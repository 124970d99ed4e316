import { onScopeDispose } from 'vue'
import { countWithdrawals } from '@/app/useDraft'
import { getCopy, isSame } from '@/util/values'

/** Functions that read the user's input on the current screen. Going back changes it, too: it withdraws the input. */
const inputReaders = new Set<() => unknown>([countWithdrawals])

/**
 * Tracks input for `snapshotTrackedInput`, for example so that `confirmUnchanged` can stop a request if the user has
 * edited the input since their tap. Forms and pictures are tracked automatically.
 */
export function useTrackedInput(read: () => unknown): void {
  inputReaders.add(read)
  onScopeDispose(() => inputReaders.delete(read))
}

/** Saves a copy of all tracked input. Returns a function that tells later whether the input is still the same. */
export function snapshotTrackedInput(): () => boolean {
  const snapshot = [...inputReaders].map((read) => ({ read, before: getCopy(read()) }))
  return () => snapshot.every(({ read, before }) => isSame(read(), before))
}
