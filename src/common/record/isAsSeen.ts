import { tellMovedOn } from '@/store/requests/sent'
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
  if (!(await record.refresh())) return false
  const now = look()
  if (isSame(seen, now)) return true
  if (seen?.state === now?.state) tellChanged(name)
  else tellMovedOn()
  return false
}

export function tellChanged(name: string): void {
  tell(`${name}已变更，请核对后再提交`, 'info')
}
