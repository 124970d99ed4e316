import { useAppStore } from './modules/app'

/** Says something in the message at the top of the screen. */
export function tell(text: string, color: 'success' | 'error' | 'info' | 'warning' = 'error'): void {
  useAppStore().setSnackBar({ value: { visible: true, color, text } })
}
