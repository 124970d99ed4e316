/** The parts of the chat server's own client that this one uses; it brings no types. */
declare module 'tinode-sdk' {
  import type { ChatMember, ChatTopic } from '@/platform/chat/types'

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
    /** Tells the server what was read or received. */
    note(topic: string, what: string, seq: number): void
    isAuthenticated(): boolean
    getCurrentUserID(): string | null

    createAccountBasic(login: string, password: string, description: { public: PublicName }): Promise<Answer>
    loginBasic(login: string, password: string): Promise<Answer>
    delCurrentUser(hard: boolean): Promise<void>

    getMeTopic(): Topic
    /** By the name of a group, or the user id of a peer. */
    getTopic(name: string): Topic
    newGroupTopicName(): string
  }

  export interface Topic {
    /** A new group's changes when the server has named it. */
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
    /** Settles without an answer when the message did not go out. */
    publish(content: string | object, noEcho: boolean): Promise<Answer | undefined>
    publishMessage(message: object): Promise<Answer | undefined>
    noteRead(seq?: number): void
    isNewMessage(seq: number): boolean

    /** Called without a message when one did not go out; an own one comes first as a receipt without sender. */
    onData?: (message?: TopicMessage | { from?: undefined }) => void
    onInfo?: (info: { what: string; from: string; topic: string; seq: number }) => void
    onPres?: (note: { what: string; src: string }) => void
    /** The connection itself. */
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
