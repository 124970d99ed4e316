import type { OrderState } from '@/config/vocabulary/orders'
import type { IconName } from '@/ui/icons'

interface HeaderStyle {
  icon: IconName
  background: string
  /** Text color that is readable on the background. */
  color: string
}

export const orange = { background: 'linear-gradient(156deg, #FEBF66, #FE9A36)', color: '#3d2000' }
const blue = { background: 'linear-gradient(166deg, #59C2E6, #1170EB)', color: 'var(--text)' }
export const red = { background: 'linear-gradient(156deg, #E55C50, #FA3900)', color: 'var(--text)' }

/** Style of the header of `KroCompOrderInfo`, by order state. */
export const ORDER_HEADERS: Readonly<Record<OrderState, HeaderStyle>> = {
  pts_signing: { icon: 'cached', ...orange },
  pts_arranging: { icon: 'check_circle_outline', ...orange },
  pts_proportioning: { icon: 'highlight_off', ...orange },
  pts_progressing: { icon: 'error_outline', ...orange },
  pts_opening: { icon: 'cached', ...orange },
  pts_completed: { icon: 'check_circle_outline', ...blue },
  pts_cancelled: { icon: 'highlight_off', ...red },
  pts_suspending: { icon: 'error_outline', ...red },
}
