import { useAppStore } from '@/store/modules/app'
import { captureContext } from '@/store/requests/context'
import { isSendingChange, waitUntilSent } from '@/store/requests/inFlight'
import { ConflictError, RequestError } from '@/store/requests/requestError'
import { formatTip } from '@/store/requests/tips'
import { showAlertLater } from '@/ui/alert'

/**
 * Call this before the user leaves a screen. If their input is still being sent, and that fails, an alert names the screen.
 * The usual error message disappears after a few seconds, and doesn't say what has failed.
 */
export function alertIfSendingFails(): void {
  if (isSendingChange()) void waitForFailure()
}

async function waitForFailure(): Promise<void> {
  const [title, isSameSession] = [useAppStore().getTitle, captureContext({})]
  const error: unknown = await waitUntilSent().catch((reason: unknown) => reason)
  // The user has already been told about a conflict, and failed uploads are repeated.
  const isFailure = error instanceof RequestError && !(error instanceof ConflictError) && error.prefix !== 'file:'
  if (!isFailure || !isSameSession()) return
  const result = error.hasNoServiceResponse
    ? '提交没有收到回复，可能没有成功，请核对'
    : `提交失败：${formatTip(error)?.text ?? ''}`
  // Without a connection, several forms may fail at once.
  void showAlertLater({ title, message: `您离开后，${result}`, kind: 'error' })
}
