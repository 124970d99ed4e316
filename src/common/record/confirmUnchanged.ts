import { confirmEarlierCreates, notifyConflict, notifyChange } from '@/store/requests/outcome'
import { captureContext } from '@/store/requests/context'
import { notify } from '@/store/notify'
import { getCopy, isSame } from '@/util/values'
import { snapshotTrackedInput } from '../form/useTrackedInput'
import type { ShownRecord } from './useRecord'

/**
 * Reads a record again before a person's decision about it goes out: only what was on the screen when he tapped may go,
 * so that nothing of a colleague's is undone unseen, and nothing half typed is sent. Resolves to false if the reading
 * fails, or if the record or what he has filled in says something else now: then he has been told, sees it, and taps
 * again. `inView` leaves out what changes by itself, such as the trucks under way.
 *
 * `agrees` asks him what has to be asked first; `inView` then names what the question says, too. Whatever takes time comes
 * before the reading, not after it: the record may change meanwhile.
 */
export async function confirmUnchanged<T extends object>(
  record: Pick<ShownRecord<T>, 'held' | 'refresh' | 'former'>,
  name: string,
  getVisibleFields: (held: T) => { state?: string; [part: string]: unknown },
  agrees?: (seen: T) => boolean | Promise<boolean>,
): Promise<boolean> {
  const look = () => record.held && getVisibleFields(record.held)
  const [known, seen, isInputUnchanged] = [record.held, getCopy(look()), snapshotTrackedInput()]
  const [isSignedIn, isHere] = [captureContext({}), captureContext({ ofScreen: true })]
  let isDecided = true

  async function isUnchanged(): Promise<boolean> {
    if (!(await record.refresh())) return false
    const now = look()
    if (isSame(seen, now)) return true
    record.former = known
    if (now && seen?.state === now.state) notifyRecordChanged(name)
    else notifyConflict()
    return false
  }

  try {
    isDecided = (await confirmEarlierCreates()) && (!known || !agrees || (await agrees(known)))
    if (!isDecided) return false
    record.former = undefined
    if (!(await isUnchanged())) return false
    if (!isInputUnchanged()) notify('填写内容已变更，请核对后再提交', 'info')
    return isInputUnchanged() && isHere()
  } finally {
    // Who has said yes and left, even while something was looked up for him, is told that it did not go out.
    if (isDecided && isSignedIn() && !isHere()) notify(`您离开时${name}还在核对，没有提交`, 'info')
  }
}

export function notifyRecordChanged(name: string): void {
  void notifyChange(`${name}已变更，请核对后再提交`)
}
