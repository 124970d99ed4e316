import type { ChatTopic } from '@/platform/chat/types'
import { LocalStore } from '@/util/localStore'

export type { ChatTopic }

/** What the store asks of the connection to the chat server. */
interface ChatClient {
  readonly connected: boolean
  /** The signed-in user's own chat user id. */
  readonly userID: string
  /** Chat user ids of the peers now online. */
  readonly onlineList: readonly string[]
  /** The user's conversations, hidden ones included. */
  fetchTopicList(): Promise<ChatTopic[]>
}

/** The client puts itself here when it has signed in. */
export const ChatConnection: {
  client?: ChatClient
  /** Signs out, also who is only about to sign in; there once the chat has been needed. */
  leave?: () => void
} = {}

/** Names of the conversations that this chat user took off the list. */
export function hiddenTopics(userID: string): string[] {
  return LocalStore.readJson(hideList(userID), (value): value is string[] => Array.isArray(value)) ?? []
}

/** Takes a conversation off the list until somebody says something in it. */
export function hideTopic(userID: string, topic: string): void {
  LocalStore.set(hideList(userID), JSON.stringify([...hiddenTopics(userID), topic]))
}

/** Puts one conversation back on the list; the others stay hidden. */
export function unhideTopic(userID: string, topic: string): void {
  const hidden = hiddenTopics(userID).filter((name) => name !== topic)
  if (hidden.length > 0) LocalStore.set(hideList(userID), JSON.stringify(hidden))
  else LocalStore.remove(hideList(userID))
}

function hideList(userID: string): string {
  return `${userID}removeChatList`
}
