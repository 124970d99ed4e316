import { AppBus } from './appBus'

/** Says something in the message at the top of the screen. */
export function tell(text: string, color: 'success' | 'error' | 'info' | 'warning' = 'error'): void {
  AppBus.vm.setSnackBar({ value: { visible: true, color, text } })
}
