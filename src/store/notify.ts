import { useAppStore } from './modules/app'

/** Shows a message at the top of the screen. */
export function notify(text: string, color: 'success' | 'error' | 'info' | 'warning' = 'error'): void {
  useAppStore().setSnackBar({ value: { visible: true, color, text } })
}

/** Removes an old error message. Called when the user starts a new attempt, which may succeed without a message. */
export function clearError(): void {
  const app = useAppStore()
  const { visible, color } = app.getSnackBar
  if (visible && color === 'error') app.setSnackBar({ value: { visible: false } })
}
