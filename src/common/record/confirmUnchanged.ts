import { confirmEarlierCreates } from '@/store/requests/createRequests'
import { notifyConflict, notifyUnlessApplied } from '@/store/requests/updateRequests'
import { captureContext } from '@/store/requests/context'
import { notify } from '@/store/notify'
import { getCopy, isSame } from '@/util/values'
import { snapshotTrackedInput } from '../form/useTrackedInput'
import type { ShownRecord } from './useRecord'

/**
 * Reloads a record before the user's action on it is sent, so that the action doesn't overwrite changes that the user
 * has not seen. Resolves to false if the request fails, or if the record or the user's input has changed since the tap.
 * The user then sees a message and the new values, and can tap again.
 *
 * `getVisibleFields` returns the fields to compare. It leaves out fields that change by themselves, such as the trucks
 * on their way.
 *
 * `agrees` asks the user for confirmation before the record is reloaded. `getVisibleFields` must then include the
 * fields that the question mentions. Do everything that takes time in `agrees`, because the record may change again
 * after the check.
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
    // Tell a user who has left the screen without answering no that nothing was sent.
    if (isDecided && isSignedIn() && !isHere()) notify(`您离开时${name}还在核对，没有提交`, 'info')
  }
}

export function notifyRecordChanged(name: string): void {
  void notifyUnlessApplied(`${name}已变更，请核对后再提交`)
}
