import { onScopeDispose } from 'vue'
import { getCopy, isSame } from '@/util/values'

/** Reads what the user fills in on the screen, part by part. */
const parts = new Set<() => unknown>()

/** Lets what is filled in here go out only as it was when the user tapped. Forms and pictures do this by themselves. */
export function useTrackedInput(read: () => unknown): void {
  parts.add(read)
  onScopeDispose(() => parts.delete(read))
}

/** Returns a check for later: whether all that is filled in now is still the same. */
export function snapshotTrackedInput(): () => boolean {
  const marked = [...parts].map((read) => ({ read, was: getCopy(read()) }))
  return () => marked.every(({ read, was }) => isSame(read(), was))
}
