import { tellMovedOn } from '@/store/requests/sent'
import { waitFor } from '@/store/requests/waiting'
import { tell } from '@/store/tell'
import { isSame } from '@/util/values'
import type { ShownRecord } from './useRecord'

/**
 * Reads a record again before a person's decision about it goes out, so that nothing of a colleague's is undone unseen.
 * Resolves to false if that fails, or if something has changed that he has before his eyes: then he has been told, and
 * sees it as it is now. `inView` leaves out what changes by itself, such as the trucks under way.
 */
export async function isAsSeen<T extends object>(
  record: Pick<ShownRecord<T>, 'held' | 'refresh'>,
  name: string,
  inView: (held: T) => { state?: string; [part: string]: unknown },
): Promise<boolean> {
  const look = () => record.held && inView(record.held)
  const seen = look()
  if (!(await readAgain(record, name))) return false
  const now = look()
  if (isSame(seen, now)) return true
  if (seen?.state === now?.state) tellChanged(name)
  else tellMovedOn()
  return false
}

/** Resolves to whether a decision can go on. Who has left meanwhile is told that it did not go out. */
export async function readAgain({ refresh }: Pick<ShownRecord<object>, 'refresh'>, name: string): Promise<boolean> {
  const [isSignedIn, isHere] = [waitFor({}), waitFor({ ofScreen: true })]
  try {
    return (await refresh()) && isHere()
  } finally {
    if (isSignedIn() && !isHere()) tell(`您离开时${name}还在核对，没有提交`, 'info')
  }
}

export function tellChanged(name: string): void {
  tell(`${name}已变更，请核对后再提交`, 'info')
}
