import { keyed } from './tables'

/** The tabs that a message box can have. `contactlist` shows the chats. At present, no role group has this tab. */
export const MessageBoxCategories = keyed('name', {
  contactlist: { title: '我的消息', icon: 'contacts' },
  systemmsg: { title: '系统消息', icon: 'volume_up' },
  report: { title: '我的反馈', icon: 'report' },
  subscription: { title: '我的订阅', icon: 'subscriptions' },
})

export type MessageBoxName = keyof typeof MessageBoxCategories
export type MessageBoxCategory = (typeof MessageBoxCategories)[MessageBoxName]

/** Not used by any screen. */
export const MESSAGE_FIELD_LABELS = {
  title: '消息主题',
  body: '消息内容',
  senderName: '消息发送',
} as const
