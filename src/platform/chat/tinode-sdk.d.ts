/** Types for the parts of the chat library that the app uses. The package has none. */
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

    createAccountBasic(login: string, password: string, description: { public: PublicName }): Promise<ServerResponse>
    loginBasic(login: string, password: string): Promise<ServerResponse>
    delCurrentUser(hard: boolean): Promise<void>

    getMeTopic(): Topic
    /** Takes the name of a group or the user id of a peer. */
    getTopic(name: string): Topic
    newGroupTopicName(): string
    _connection: { autoreconnect: boolean; reconnect: () => void }
  }

  export interface Topic {
    /** For a new group, the name changes when the server has assigned one. */
    name: string
    public?: PublicName | null
    isSubscribed(): boolean
    subscribe(): Promise<ServerResponse>
    leave(unsubscribe?: boolean): Promise<ServerResponse>
    startMetaQuery(): MetaQuery
    getMeta(query: object): Promise<ServerResponse | { sub?: (ChatTopic & ChatMember)[] }>
    setMeta(change: { desc: { public: PublicName } }): Promise<ServerResponse>
    invite(userID: string): Promise<ServerResponse>
    /** Removes a member from a group. Only the owner may do this. */
    delSubscription(userID: string): Promise<ServerResponse>
    /** Deletes a group for all members. Only the owner may do this. */
    delTopic(hard: boolean): Promise<ServerResponse>
    createMessage(content: string | object, noEcho: boolean): object
    /** Resolves to undefined when the message was not sent. */
    publish(content: string | object, noEcho: boolean): Promise<ServerResponse | undefined>
    publishMessage(message: object): Promise<ServerResponse | undefined>
    noteRead(seq?: number): void
    isNewMessage(seq: number): boolean

    /**
     * Called without an argument if a message wasn't sent. For the user's own messages, a receipt without a sender
     * comes first.
     */
    onData?: (message?: TopicMessage | { from?: undefined }) => void
    onInfo?: (info: { what: string; from: string; topic: string; seq: number }) => void
    onPres?: (note: { what: string; src: string }) => void
    /** The client that the topic belongs to. */
    _tinode: { _pendingPromises: Record<string, { ts: Date }> }
  }

  interface PublicName {
    fn: string
  }

  export interface ServerResponse {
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
      index: number,
      image: { mime: string; bits: string; width?: number; height?: number; filename?: string },
    ): object
  }
}
