import { RoleGroups } from '@/config/roles/roleGroups'
import type { MessageBoxName } from '@/config/vocabulary/messageBox'
import { useLoginStore } from '@/store/modules/login'
import { useMessageStore } from '@/store/modules/message'
import type { ListPayload, ListQuery } from '@/store/types'
import type { TaskMessage } from '@/store/records/message'

export interface MessageList {
  refresh: (payload: ListPayload) => Promise<unknown>
  append: (payload: ListPayload) => Promise<unknown>
  rows: () => readonly TaskMessage[]
  total: () => number | undefined
  query: () => ListQuery
  /** Text for an empty list. */
  empty: string
  /** Whether the cards link to the subject of their message. */
  hasLinks: boolean
  /** Whether the cards have a button to handle their message. */
  hasActions: boolean
  /** Interval between automatic refreshes. Without it, there are none. */
  refreshIntervalMs?: number
}

const REFRESH_INTERVAL_MS = 10_000

/** The lists of the message box by tab. */
export function messageLists(): Record<Exclude<MessageBoxName, 'contactlist'>, MessageList> {
  const messages = useMessageStore()
  const group = useLoginStore().getUserRoleGroup?.name
  const subscribed = group ? RoleGroups[group].subscription_contents : []
  return {
    systemmsg: {
      refresh: messages.fetchMsgForRefresh,
      append: messages.fetchMsgByFilter,
      rows: () => messages.getMessages ?? [],
      total: () => messages.getMsgTotal,
      query: () => ({}),
      empty: '暂没有系统消息！',
      hasLinks: true,
      hasActions: true,
      refreshIntervalMs: REFRESH_INTERVAL_MS,
    },
    report: {
      refresh: messages.fetchReportsForRefresh,
      append: messages.fetchReportsByFilter,
      rows: () => messages.getReports,
      total: () => messages.getReportTotal,
      query: () => ({}),
      empty: '暂没有回报单！',
      hasLinks: true,
      hasActions: true,
      refreshIntervalMs: REFRESH_INTERVAL_MS,
    },
    subscription: {
      refresh: messages.fetchSubscripionForRefresh,
      append: messages.fetchSubscripionByFilter,
      rows: () => messages.getSubscriptions,
      total: () => messages.getSubscriptionTotal,
      query: () => ({ filter: { type: subscribed.map(({ type }) => type) } }),
      empty: '暂没有订阅消息！',
      hasLinks: true,
      hasActions: false,
      refreshIntervalMs: REFRESH_INTERVAL_MS,
    },
  }
}
