import { LocalStore } from '@/util/localStore'

/** A conversation as the chat server lists it. */
export interface ChatTopic {
  /** Begins with "usr" for a one-to-one conversation: then it is the peer's chat user id. */
  topic: string
  /** Name of the peer or of the group. */
  public?: { fn?: string }
  touched?: string | Date
  /** Absent when everything is read. */
  unread?: number
}

/** What the store asks of the connection to the chat server. */
export interface ChatClient {
  readonly connected: boolean
  /** The signed-in user's own chat user id. */
  readonly userID: string
  /** Chat user ids of the peers now online. */
  readonly onlineList: readonly string[]
  /** The user's conversations, hidden ones included. */
  fetchTopicList(): Promise<ChatTopic[]>
}

/** The client puts itself here when it signs in. */
export const ChatConnection: { client?: ChatClient } = {}

/** Names of the conversations that this chat user took off the list. */
export function hiddenTopics(userID: string): string[] {
  return LocalStore.readJson(`${userID}removeChatList`, (value): value is string[] => Array.isArray(value)) ?? []
}
