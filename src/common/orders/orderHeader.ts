import type { IconName } from '@/ui/icons'

interface HeaderLook {
  icon: IconName
  background: string
  /** Text color that is readable on the background. */
  color: string
}

export const orange = { background: 'linear-gradient(156deg, #FEBF66, #FE9A36)', color: '#3d2000' }
const blue = { background: 'linear-gradient(166deg, #59C2E6, #1170EB)', color: 'var(--text)' }
export const red = { background: 'linear-gradient(156deg, #E55C50, #FA3900)', color: 'var(--text)' }

/** Look of an order card's head, by the name of the order's state. */
export const icons: Readonly<Record<string, HeaderLook>> = {
  待审核: { icon: 'cached', ...orange },
  待计划: { icon: 'check_circle_outline', ...orange },
  待配比: { icon: 'highlight_off', ...orange },
  待开盘: { icon: 'error_outline', ...orange },
  供应中: { icon: 'cached', ...orange },
  已完成: { icon: 'check_circle_outline', ...blue },
  已取消: { icon: 'highlight_off', ...red },
  暂停中: { icon: 'error_outline', ...red },
}
