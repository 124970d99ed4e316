/** The parts of the chat server's client library that are used here; it brings no types. */
declare module 'tinode-sdk' {
  import type { ChatMember, ChatTopic } from './types'

  export class Tinode {
    constructor(
      options: {
        appName: string
        host: string
        apiKey: string
        transport: 'ws'
        secure: boolean
        platform: string
        persist: boolean
      },
      onReady: () => void,
    )
    static setDatabaseProvider(provider: object): void

    onDisconnect?: () => void
    connect(): Promise<void>
    disconnect(): void
    isConnected(): boolean
    /** Reports a message as read or received. */
    note(topic: string, what: string, seq: number): void
    isAuthenticated(): boolean
    getCurrentUserID(): string | null

    createAccountBasic(login: string, password: string, description: { public: PublicName }): Promise<Answer>
    loginBasic(login: string, password: string): Promise<Answer>
    delCurrentUser(hard: boolean): Promise<void>

    getMeTopic(): Topic
    /** Takes the name of a group or the user id of a peer. */
    getTopic(name: string): Topic
    newGroupTopicName(): string
    _connection: { autoreconnect: boolean; reconnect: () => void }
  }

  export interface Topic {
    /** Changes for a new group once the server has named it. */
    name: string
    public?: PublicName | null
    isSubscribed(): boolean
    subscribe(): Promise<Answer>
    leave(forGood?: boolean): Promise<Answer>
    startMetaQuery(): MetaQuery
    getMeta(query: object): Promise<Answer | { sub?: (ChatTopic & ChatMember)[] }>
    setMeta(change: { desc: { public: PublicName } }): Promise<Answer>
    invite(userID: string): Promise<Answer>
    /** Takes a member out of a group; only its owner may. */
    delSubscription(userID: string): Promise<Answer>
    /** Ends a group for all; only its owner may. */
    delTopic(hard: boolean): Promise<Answer>
    createMessage(content: string | object, noEcho: boolean): object
    /** Resolves to undefined when the message was not sent. */
    publish(content: string | object, noEcho: boolean): Promise<Answer | undefined>
    publishMessage(message: object): Promise<Answer | undefined>
    noteRead(seq?: number): void
    isNewMessage(seq: number): boolean

    /** Called without a message when one was not sent; an own message first comes as a receipt without sender. */
    onData?: (message?: TopicMessage | { from?: undefined }) => void
    onInfo?: (info: { what: string; from: string; topic: string; seq: number }) => void
    onPres?: (note: { what: string; src: string }) => void
    /** The client that the topic belongs to. */
    _tinode: { _pendingPromises: Record<string, { ts: Date }> }
  }

  interface PublicName {
    fn: string
  }

  export interface Answer {
    code: number
    topic?: string
    params?: { user?: string; seq?: number }
  }

  export interface TopicMessage {
    seq: number
    from: string
    ts: Date
    content: string | object
    head?: { mime?: string; attachments?: unknown }
  }

  interface MetaQuery {
    withSub(): MetaQuery
    withDesc(): MetaQuery
    withData(since: number | undefined, before: number | undefined, limit: number): MetaQuery
    build(): object
  }

  export const Drafty: {
    insertImage(
      document: null,
      at: number,
      image: { mime: string; bits: string; width?: number; height?: number; filename?: string },
    ): object
  }
}
