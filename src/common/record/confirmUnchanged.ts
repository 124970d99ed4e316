import { confirmEarlierCreates } from '@/store/requests/createRequests'
import { notifyConflict, notifyNoEffect } from '@/store/requests/updateRequests'
import { captureContext } from '@/store/requests/context'
import { notify } from '@/store/notify'
import { getCopy, isSame } from '@/util/values'
import { snapshotTrackedInput } from '../form/useTrackedInput'
import type { ShownRecord } from './useRecord'

/**
 * Reloads a record before the user's action on it is sent, so that the action doesn't overwrite changes that the user
 * has not seen. Resolves to true if the action may be sent.
 *
 * If the record or the user's input has changed since the tap, or if the user has gone back, they see a message and the
 * new values, and can tap again. Resolves to false in these cases, and also if the request fails, or if the user declines
 * or leaves the screen.
 *
 * `getComparedFields` returns the fields on which the user's decision is based. Leave out fields that change by
 * themselves, such as the trucks on their way.
 *
 * `askToConfirm` asks the user for confirmation before the record is reloaded. The compared fields must then include
 * those that the question mentions. Do everything that takes time in this function, because the record may change again
 * after the check.
 */
export async function confirmUnchanged<T extends object>(
  record: Pick<ShownRecord<T>, 'current' | 'refresh' | 'former'>,
  name: string,
  getComparedFields: (record: T) => { state?: string; [part: string]: unknown },
  askToConfirm?: (record: T) => boolean | Promise<boolean>,
): Promise<boolean> {
  const readFields = () => record.current && getComparedFields(record.current)
  const [seenRecord, seenFields, isInputUnchanged] = [record.current, getCopy(readFields()), snapshotTrackedInput()]
  const isSameScreen = captureContext({ ofScreen: true })
  const notifyIfLeft = prepareLeaveNotice(name)
  let isConfirmed = true

  async function isUnchanged(): Promise<boolean> {
    if (!(await record.refresh())) return false
    const fields = readFields()
    if (isSame(seenFields, fields)) return true
    record.former = seenRecord
    if (fields && seenFields?.state === fields.state) notifyRecordChanged(name)
    else notifyConflict()
    return false
  }

  try {
    isConfirmed = (await confirmEarlierCreates()) && (!seenRecord || !askToConfirm || (await askToConfirm(seenRecord)))
    if (!isConfirmed) return false
    record.former = undefined
    if (!(await isUnchanged())) return false
    if (!isInputUnchanged()) notify(`${name}没有提交，请核对填写内容`, 'info')
    return isInputUnchanged() && isSameScreen()
  } finally {
    // If the user has just answered no, they know that nothing was sent.
    if (isConfirmed) notifyIfLeft()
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
