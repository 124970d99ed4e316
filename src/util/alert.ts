export interface AlertOptions {
  title: string
  message?: string
  kind?: 'success' | 'error' | 'info'
  /** Caption of the one button; without it the alert closes by its time or from code. */
  confirm?: string
  /** Milliseconds after which it closes by itself. */
  closesAfter?: number
}

let shown = 0

/** A modal alert that outlives the screen which raised it. Texts are texts, never markup. */
export function showAlert(options: AlertOptions): void {
  void alertClosed(options)
}

/** As `showAlert`; settles when the alert has gone. */
export async function alertClosed({
  title,
  message,
  kind,
  confirm = '确认',
  closesAfter,
}: AlertOptions): Promise<void> {
  const alert = (shown += 1)
  const { showDialog } = await loadDialog()
  if (closesAfter) setTimeout(() => alert === shown && closeAlert(), closesAfter)
  await showDialog({
    title,
    message,
    className: `kro-alert ${kind ? `kro-alert-${kind}` : ''}`,
    confirmButtonText: confirm,
    showConfirmButton: !closesAfter,
    closeOnClickOverlay: Boolean(closesAfter),
  }).catch(() => undefined)
}

/** An alert without a button, which stays until `closeAlert`. */
export async function showNotice(title: string, message = ''): Promise<void> {
  shown += 1
  const { showDialog } = await loadDialog()
  void showDialog({ title, message, className: 'kro-alert', showConfirmButton: false }).catch(() => undefined)
}

/** Asks yes or no. */
export async function askUser(title: string, message = '', buttons = { yes: '确定', no: '取消' }): Promise<boolean> {
  shown += 1
  const { showConfirmDialog } = await loadDialog()
  return showConfirmDialog({ title, message, confirmButtonText: buttons.yes, cancelButtonText: buttons.no }).then(
    () => true,
    () => false,
  )
}

export function closeAlert(): void {
  shown += 1
  void loadDialog().then(({ closeDialog }) => closeDialog())
}

/** Dialogs are rare: their code comes with the first one. */
async function loadDialog(): Promise<typeof import('vant/es/dialog')> {
  const [dialog] = await Promise.all([import('vant/es/dialog'), import('vant/es/dialog/style')])
  return dialog
}

/** A short text that passes by itself and is in nobody's way. */
export async function showToast(text: string): Promise<void> {
  const [toast] = await Promise.all([import('vant/es/toast'), import('vant/es/toast/style')])
  toast.showToast({ message: text, position: 'bottom' })
}
