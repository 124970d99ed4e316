import type { DialogOptions } from 'vant/es/dialog'
import { DebugLog } from './debugLog'
import { addLayer } from './layers'

export interface AlertOptions {
  title: string
  message?: string
  kind?: 'success' | 'error' | 'info'
  /** Caption of the one button; without it the alert closes by its time or from code. */
  confirm?: string
  /** Milliseconds after which it closes by itself. */
  closesAfter?: number
  /** For a message of several lines. */
  align?: 'left'
}

/** There is one dialog at a time: each takes the place of the last, also while their code is on its way. */
let latest = 0
let loaded: typeof import('vant/es/dialog') | undefined
/** Answers for a dialog that goes without one. */
let giveUp: (() => void) | undefined

/** A modal alert that outlives the screen which raised it. Texts are texts, never markup. */
export function showAlert(options: AlertOptions): void {
  void alertUser(options)
}

/** As `showAlert`, for what goes on once the user has read it. */
export async function alertUser(alert: AlertOptions): Promise<void> {
  const { title, message, kind, confirm = '确认', closesAfter, align } = alert
  const options: DialogOptions = {
    title,
    message,
    messageAlign: align,
    className: `kro-alert ${kind ?? ''}`,
    confirmButtonText: confirm,
    showConfirmButton: !closesAfter,
    closeOnClickOverlay: Boolean(closesAfter),
  }
  await openDialog(options, closesAfter)
}

/** An alert without a button; the answer takes it away again, but nothing that has taken its place. */
export function showNotice(title: string, message = ''): () => void {
  void openDialog({ title, message, className: 'kro-alert', showConfirmButton: false })
  const notice = latest
  return () => notice === latest && closeAlert()
}

interface Choice {
  yes?: string
  no?: string
  /** Whether something is lost by a yes. */
  warns?: boolean
}

/** Asks yes or no; the way back is a no. */
export async function askUser(title: string, message?: string, choice?: Choice): Promise<boolean> {
  return (await chooseOne(title, message, choice)) === true
}

/** Asks which of two things the user wants: true for the first, nothing when he goes back to neither. */
export function chooseOne(title: string, message = '', choice: Choice = {}): Promise<boolean | undefined> {
  const { yes = '确认', no = '取消', warns } = choice
  return openDialog({
    title,
    message,
    className: warns ? 'kro-alert error warns' : '',
    showCancelButton: true,
    confirmButtonText: yes,
    cancelButtonText: no,
  })
}

function closeAlert(): void {
  latest += 1
  giveUp?.()
  loaded?.closeDialog()
}

/** Settles when the dialog has gone, with true for its main button and nothing when it went without an answer. */
async function openDialog(options: DialogOptions, closesAfter?: number): Promise<boolean | undefined> {
  const dialog = (latest += 1)
  giveUp?.()
  try {
    loaded ??= await loadDialog()
  } catch (error) {
    DebugLog.log(error)
    return askByBrowser(options)
  }
  if (dialog !== latest) return undefined
  if (closesAfter) setTimeout(() => dialog === latest && closeAlert(), closesAfter)
  // The way back is a no to a question, and does not lose the form below it. What passes by itself stays on the way.
  const isAnswered = options.showConfirmButton !== false
  const remove = isAnswered ? addLayer(closeAlert) : undefined
  // A dialog with a tab index of 0 takes the focus: where nothing is to be answered, who is typing keeps his field.
  const focus = { tabindex: isAnswered ? 0 : -1 }
  const answer = loaded.showDialog({ ...options, ...focus, closeOnPopstate: !isAnswered && !closesAfter })
  return new Promise((resolve) => {
    const settle = (yes?: boolean) => {
      remove?.()
      resolve(yes)
    }
    giveUp = settle
    answer.then(
      () => settle(true),
      () => settle(false),
    )
  })
}

/** Dialogs are rare: their code comes with the first one. */
async function loadDialog(): Promise<typeof import('vant/es/dialog')> {
  const [dialog] = await Promise.all([import('vant/es/dialog'), import('vant/es/dialog/style'), import('./alert.css')])
  return dialog
}

/** Without a connection the browser's own dialogs must do; what needs no answer is left out. */
function askByBrowser({ title, message, showCancelButton, showConfirmButton = true }: DialogOptions): boolean {
  const text = [title, message].filter(Boolean).join('\n')
  if (showCancelButton) return window.confirm(text)
  if (showConfirmButton) window.alert(text)
  return showConfirmButton
}

/** A short text that passes by itself and is in nobody's way. */
export async function showToast(text: string): Promise<void> {
  const [toast] = await Promise.all([import('vant/es/toast'), import('vant/es/toast/style')])
  toast.showToast({ message: text, position: 'bottom' })
}
