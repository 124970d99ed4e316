import type { DialogOptions } from 'vant/es/dialog'
import { addLayer } from './layers'

export interface AlertOptions {
  title: string
  message?: string
  kind?: 'success' | 'error' | 'info'
  /** The text of the only button. */
  confirm?: string
  /**
   * Milliseconds after which the alert closes by itself. It has no button and does not block the screen. Any tap closes
   * it earlier, and also has its usual effect.
   */
  closesAfter?: number
  /** For a message of several lines. */
  align?: 'left'
}

/** The number of the latest dialog. Each dialog replaces the previous one, even if that has not appeared yet. */
let latestDialogId = 0
/** True if the latest dialog is a question. */
let isQuestion = false
let dialogModule: typeof import('./dialog') | undefined
/** Resolves the open dialog without an answer. */
let dismissDialog: (() => void) | undefined
/** Resolves when the latest dialog has closed. */
let latestDialog: Promise<unknown> | undefined

/** Shows a modal alert, which stays open when the user leaves the screen. Texts are shown as is, not as HTML. */
export function showAlert(options: AlertOptions): void {
  void alertUser(options)
}

/** Like `showAlert`, but first waits until the open dialog has closed. Use it for results that the user isn't waiting for. */
export async function showAlertLater(options: AlertOptions): Promise<void> {
  for (let awaited; awaited !== latestDialog;) await (awaited = latestDialog)
  showAlert(options)
}

/**
 * Like `showAlert`, but resolves once the alert has closed. With `closesAfter`, it waits for the full time, even if the
 * user has closed the alert earlier.
 */
export async function alertUser(alert: AlertOptions): Promise<void> {
  const { title, message, kind, confirm = '确认', closesAfter, align } = alert
  const options: DialogOptions = {
    title,
    message,
    messageAlign: align,
    className: `kro-alert ${kind ?? ''}`,
    confirmButtonText: confirm,
    showConfirmButton: !closesAfter,
    overlay: !closesAfter,
    lockScroll: !closesAfter,
  }
  await (latestDialog = openDialog(options, closesAfter))
}

interface Choice {
  yes?: string
  no?: string
  /** Warns the user that "yes" discards something. */
  danger?: boolean
}

/** Asks a yes-or-no question. Resolves to false unless the user chooses "yes". */
export async function askUser(title: string, message?: string, choice?: Choice): Promise<boolean> {
  return (await askUserToChoose(title, message, choice)) === true
}

/**
 * Asks the user to choose one of two options. Resolves to true for the first, false for the second, and undefined if
 * the question closes without a choice, for example because the user goes back. A question without a message appears at
 * the bottom of the screen, within reach of the thumb.
 */
export function askUserToChoose(title: string, message = '', choice: Choice = {}): Promise<boolean | undefined> {
  const [defaultYes, defaultNo] = message ? ['确认', '取消'] : ['是', '否']
  const { yes = defaultYes, no = defaultNo, danger } = choice
  const answer = openDialog({
    title,
    message,
    ...(!message && { position: 'bottom', transition: 'van-popup-slide-bottom', onClickOverlay: closeAlert }),
    className: [message ? 'kro-alert' : 'kro-question', danger && 'error warns'],
    showCancelButton: true,
    confirmButtonText: yes,
    cancelButtonText: no,
  })
  latestDialog = answer
  return answer
}

/** Closes an open question when the user leaves its screen. Alerts stay open until the user closes them. */
export function closeOpenQuestion(): void {
  if (isQuestion) closeAlert()
}

function closeAlert(): void {
  latestDialogId += 1
  dismissDialog?.()
  dialogModule?.closeDialog()
}

/** Resolves when the dialog has closed: true for its main button, false for the other, undefined without a choice. */
async function openDialog(options: DialogOptions, closesAfter = 0): Promise<boolean | undefined> {
  const dialogId = (latestDialogId += 1)
  isQuestion = options.showCancelButton === true
  dismissDialog?.()
  dialogModule ??= await import('./dialog')
  if (dialogId !== latestDialogId) return undefined
  if (closesAfter) setTimeout(() => dialogId === latestDialogId && closeAlert(), closesAfter)
  // Going back closes a dialog with buttons but keeps the form below it. An alert that closes by itself stays.
  const unregister = closesAfter ? onTap(dialogModule.closeDialog) : addLayer(closeAlert)
  // With a tab index of 0, the dialog takes the focus. Without buttons it must not, because the user may be typing.
  const behavior = { tabindex: closesAfter ? -1 : 0, closeOnPopstate: false }
  const answer = dialogModule.showDialog({ ...options, ...behavior })
  return new Promise((resolve) => {
    const settle = (yes?: boolean) => {
      dismissDialog = undefined
      unregister()
      resolve(yes)
    }
    dismissDialog = settle
    answer.then(
      () => settle(true),
      () => settle(false),
    )
  })
}

function onTap(listener: () => void): () => void {
  document.addEventListener('click', listener, true)
  return () => document.removeEventListener('click', listener, true)
}

/** Shows a short text that disappears by itself and blocks nothing. */
export async function showToast(text: string): Promise<void> {
  const [toast] = await Promise.all([import('vant/es/toast'), import('vant/es/toast/style')])
  toast.showToast({ message: text, position: 'bottom' })
}
