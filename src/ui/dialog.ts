import { showDialog as show, type DialogOptions } from 'vant/es/dialog'
import 'vant/es/dialog/style'
import './dialog.css'

/* The dialogs with their looks. They come with the client, since questions and failures must open where the line is dead. */

export { closeDialog } from 'vant/es/dialog'

/** Resolves when its main button is tapped, and rejects with the other one. */
export function showDialog(options: DialogOptions): Promise<unknown> {
  // The widget keeps the place of its last dialog.
  const centred = { position: 'center', onClickOverlay: undefined }
  const spoken = { 'aria-modal': true, 'aria-label': [options.title, options.message].filter(Boolean).join(' ') }
  return show({ ...centred, ...spoken, ...options })
}
