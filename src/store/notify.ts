import { useAppStore } from './modules/app'

/** Shows a message at the top of the screen. */
export function notify(text: string, color: 'success' | 'error' | 'info' | 'warning' = 'error'): void {
  useAppStore().setSnackBar({ value: { visible: true, color, text } })
}
