import type { ChatTopic } from './types'
import { LocalStore } from '@/util/localStore'

export type { ChatTopic }

/** The part of the chat connection that the store uses. */
interface ChatClient {
  readonly connected: boolean
  /** The signed-in user's own chat user id. */
  readonly userID: string
  /** Ids of the conversations that are online. */
  readonly onlineList: readonly string[]
  /** The user's conversations, hidden ones included. */
  fetchTopicList(): Promise<ChatTopic[]>
}

/** `client` is set once the user has signed in to the chat server. */
export const ChatConnection: {
  client?: ChatClient
  /** Signs out, even while the sign-in is pending. Set once the chat's code has loaded. */
  leave?: () => void
} = {}

/** Returns the ids of the conversations that this chat user has removed from the list. */
export function hiddenTopics(userID: string): string[] {
  return LocalStore.readJson(hiddenTopicsKey(userID), (value): value is string[] => Array.isArray(value)) ?? []
}

/** Hides a conversation until it gets a new message. */
export function hideTopic(userID: string, topic: string): void {
  LocalStore.set(hiddenTopicsKey(userID), JSON.stringify([...hiddenTopics(userID), topic]))
}

/** Shows a hidden conversation in the list again. */
export function unhideTopic(userID: string, topic: string): void {
  const hidden = hiddenTopics(userID).filter((name) => name !== topic)
  if (hidden.length > 0) LocalStore.set(hiddenTopicsKey(userID), JSON.stringify(hidden))
  else LocalStore.remove(hiddenTopicsKey(userID))
}

function hiddenTopicsKey(userID: string): string {
  return `${userID}removeChatList`
}
