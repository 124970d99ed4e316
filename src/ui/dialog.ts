import { showDialog as show, type DialogOptions } from 'vant/es/dialog'
import 'vant/es/dialog/style'
import './dialog.css'

/* The dialog widget with its styles. `fullApp.ts` includes it, because dialogs must also open while offline. */

export { closeDialog } from 'vant/es/dialog'

/** Resolves when the main button is tapped, and rejects when the other one is. */
export function showDialog(options: DialogOptions): Promise<unknown> {
  // The widget would reuse the position of its last dialog.
  const defaults = { position: 'center', onClickOverlay: undefined }
  const isModal = options.overlay !== false
  const ariaAttributes = {
    role: isModal ? 'dialog' : 'alert',
    'aria-modal': isModal,
    'aria-label': [options.title, options.message].filter(Boolean).join(' '),
  }
  return show({ ...defaults, ...ariaAttributes, ...options })
}
