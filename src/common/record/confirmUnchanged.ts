import { notifyConflict, notifyNoEffect } from '@/store/requests/updateRequests'
import { Abandoned, captureContext } from '@/store/requests/context'
import { notify } from '@/store/notify'
import { getCopy, isSame } from '@/util/values'
import { snapshotTrackedInput } from '../form/useTrackedInput'
import type { ShownRecord } from './useRecord'

/**
 * Reloads a record before the user's action on it is sent, so that the action doesn't overwrite changes that the user
 * has not seen. Resolves to true if the action may be sent.
 *
 * Resolves to false if the user declines, if the request fails, or if the record has changed since they saw it. Editing
 * the input or going back during the check also stops the action. The user is told, and can tap again.
 *
 * - `getComparedFields` returns the fields on which the user's decision is based. Leave out fields that change by
 *   themselves, such as the trucks on their way.
 * - `askToConfirm` asks the user a question before the record is reloaded. Compare the fields that it mentions, too. Do
 *   everything that takes time in this function, because the record may change again after the check.
 * - `readAfterLeaving` reads the record if the user has left the screen. Pass it for actions without input. All others are
 *   not sent then. `name` must include the record's number, because the user may already be looking at another record.
 */
export async function confirmUnchanged<T extends object>(
  record: Pick<ShownRecord<T>, 'current' | 'getSeen' | 'former' | 'refresh'>,
  name: string,
  getComparedFields: (record: T) => { state?: string; [part: string]: unknown },
  askToConfirm: (record: T) => boolean | Promise<boolean> = () => true,
  readAfterLeaving: () => Promise<T | undefined> = () => Promise.reject(new Abandoned()),
): Promise<boolean> {
  const seen = record.getSeen?.(getComparedFields) ?? record.current
  if (!seen) return false
  const [seenFields, isInputUnchanged] = [getCopy(getComparedFields(seen)), snapshotTrackedInput()]
  const [isSameSession, isSameScreen] = [captureContext({}), captureContext({ ofScreen: true })]
  const notifyIfLeft = prepareLeaveNotice(name)
  try {
    if (!(await askToConfirm(seen))) return false
    record.former = undefined
    if (!(await record.refresh()) && isSameScreen()) return false
    if (!isSameSession()) throw new Abandoned()
    const latest = isSameScreen() ? record.current : await readAfterLeaving()
    const latestFields = latest && getComparedFields(latest)
    if (!isSame(seenFields, latestFields)) {
      record.former = seen
      const isStateUnchanged = latestFields && latestFields.state === seenFields.state
      // On another screen, the message must name the record.
      if (isStateUnchanged || !isSameScreen()) notifyRecordChanged(name)
      else notifyConflict()
      return false
    }
    if (isInputUnchanged()) return true
    if (!notifyIfLeft()) notify(`${name}没有提交，请核对填写内容`, 'info')
    return false
  } catch (error) {
    notifyIfLeft()
    throw error
  }
}

/**
 * Returns a function for use after the checks that precede a change. If the user has left the screen meanwhile, it tells
 * them that nothing was sent, and returns true.
 */
export function prepareLeaveNotice(name: string): () => boolean {
  const [isSameSession, isSameScreen] = [captureContext({}), captureContext({ ofScreen: true })]
  return () => {
    if (isSameSession() && !isSameScreen()) notify(`您离开时${name}还在核对，没有提交`, 'info')
    return !isSameScreen()
  }
}

/** Asks the user to check the record, because another user has changed it. */
export function notifyRecordChanged(name: string): void {
  void notifyNoEffect(`${name}已变更，请核对后再提交`)
}
