import { Conversation, type ChatMessage } from './conversation'

/** A packet of the chat protocol: its kind is the key, its content the value. */
type Packet = Record<string, Fields>
type Fields = Record<string, unknown>

interface Account {
  user: string
  password: string
  name: string
}

/** An open connection. `user` is empty until the user signs in. */
interface Session {
  user: string
  /** Subscribed topics: "me", or ids of conversations. */
  attached: Set<string>
  sendPacket(packet: Packet): void
}

/** Each letter is a right: join, read, write, presence, approve, share, delete, owner. */
const RIGHTS = rights('JRWPS')
const OWNER_RIGHTS = rights('JRWPASDO')

/** A small chat server with accounts, presence, and conversations of two users or a group. All data is in memory. */
export class ChatServer {
  private readonly accounts = new Map<string, Account>()
  private readonly conversations = new Map<string, Conversation>()
  private readonly sessions = new Set<Session>()
  /** Numbers of accounts and groups ever created, so that ids are never reused. */
  private accountCount = 0
  private groupCount = 0

  constructor(private readonly now: () => Date = () => new Date()) {}

  /** Accepts a new connection. The caller passes each incoming text to `receive`, and calls `close` at the end. */
  connect(send: (text: string) => void): { receive(text: string): void; close(): void } {
    const session: Session = { user: '', attached: new Set(), sendPacket: (packet) => send(JSON.stringify(packet)) }
    this.sessions.add(session)
    return {
      // Clients send '1' to check the connection, and expect '0'.
      receive: (text) => (text === '1' ? send('0') : this.receive(session, JSON.parse(text) as Packet)),
      close: () => {
        this.sessions.delete(session)
        if (session.user && !this.isOnline(session.user)) this.broadcastPresence(session.user, 'off')
      },
    }
  }

  /** Starts a conversation between users who have accounts. With a name it is a group, owned by the first user. */
  startConversation(logins: readonly string[], groupName = ''): void {
    const users = logins.map((login) => this.accounts.get(login)?.user ?? '')
    const conversation = new Conversation(groupName ? this.newGroupID() : users.sort().join(), users, this.time())
    conversation.groupName = groupName
    this.addConversation(conversation)
  }

  /** Adds a conversation. Unless it is a group, notifies each member if the other is online. */
  private addConversation(conversation: Conversation): void {
    this.conversations.set(conversation.id, conversation)
    for (const user of conversation.members.keys()) {
      const src = conversation.topicFor(user)
      if (this.isOnline(src)) this.notifyUser(user, { pres: { topic: 'me', src, what: 'on' } })
    }
  }

  private newGroupID(): string {
    this.groupCount += 1
    return `grp${String(this.groupCount).padStart(11, 'A')}`
  }

  private receive(session: Session, packet: Packet): void {
    const [kind = '', fields = {}] = Object.entries(packet).find(([name]) => name !== 'extra') ?? []
    try {
      const result = this.handlers[kind]?.(session, fields)
      if (!result) return
      const { code = 200, ...reply } = result
      this.reply(session, fields, Number(code), reply)
      if (kind === 'sub') this.sendMeta(session, { ...recordOf(fields.get), topic: reply.topic })
      if (kind === 'pub') this.deliver(session, fields)
    } catch (error) {
      if (!(error instanceof ChatError)) throw error
      this.reply(session, fields, error.code, { text: error.message })
    }
  }

  private reply(session: Session, { id, topic }: Fields, code: number, more: Fields): void {
    session.sendPacket({ ctrl: { id, topic, code, text: 'ok', ts: this.time(), ...more } })
  }

  private readonly handlers: Record<string, (session: Session, fields: Fields) => Fields | undefined> = {
    hi: () => ({ code: 201, params: { ver: '0.25', build: 'local' } }),

    acc: (session, { secret, desc }) => {
      const [login, password] = readSecret(secret)
      if (this.accounts.has(login)) throw new ChatError(409, 'duplicate credential')
      this.accountCount += 1
      const user = `usr${String(this.accountCount).padStart(11, 'A')}`
      this.accounts.set(login, { user, password, name: nameIn(desc) })
      session.user = user
      return { code: 201, params: { user } }
    },
    login: (session, { secret }) => {
      const [login, password] = readSecret(secret)
      const account = this.accounts.get(login)
      if (!account || account.password !== password) throw new ChatError(401, 'authentication failed')
      session.user = account.user
      return { params: { user: account.user } }
    },
    del: (session, { what, topic, user }) => {
      if (what === 'user') {
        for (const [login, account] of this.accounts) if (account.user === session.user) this.accounts.delete(login)
        return {}
      }
      const group = this.openConversation(session, String(topic))
      if (group.owner !== session.user) throw new ChatError(403, 'permission denied')
      if (what === 'sub') this.removeMember(group, String(user))
      if (what === 'topic') {
        for (const member of [...group.members.keys()]) this.removeMember(group, member)
        this.conversations.delete(group.id)
      }
      return {}
    },

    sub: (session, { topic }) => {
      if (topic === 'me') {
        const wasOnline = this.isOnline(session.user)
        session.attached.add('me')
        // This user finds out from the list of topics who is online, so notify only the others.
        if (!wasOnline) this.broadcastPresence(session.user, 'on')
        return { topic, params: { acs: RIGHTS } }
      }
      const conversation = this.openConversation(session, String(topic))
      session.attached.add(conversation.id)
      return { topic: conversation.topicFor(session.user), params: { acs: rightsIn(conversation, session.user) } }
    },
    leave: (session, { topic, unsub }) => {
      const conversation = topic === 'me' ? undefined : this.openConversation(session, String(topic))
      session.attached.delete(conversation?.id ?? 'me')
      if (conversation && unsub) this.removeMember(conversation, session.user)
      return {}
    },

    get: (session, fields) => {
      this.sendMeta(session, fields)
      return undefined
    },
    set: (session, { topic, desc, sub }) => {
      const conversation = this.openConversation(session, String(topic))
      if (desc) conversation.groupName = nameIn(desc)
      const invited = recordOf(sub).user
      if (typeof invited === 'string') {
        if (!this.nameOf(invited)) throw new ChatError(404, 'user not found')
        conversation.addMember(invited)
        this.notifyUser(invited, { pres: { topic: 'me', src: conversation.id, what: 'acs', dacs: RIGHTS } })
      }
      return { params: { acs: RIGHTS } }
    },

    pub: (session, { topic, head, content }) => {
      const conversation = this.openConversation(session, String(topic))
      if (!session.attached.has(conversation.id)) throw new ChatError(409, 'must attach first')
      const { seq } = conversation.add({ from: session.user, ts: this.time(), head, content })
      return { code: 202, params: { seq } }
    },
    note: (session, { topic, what, seq }) => {
      if (what !== 'read' && what !== 'recv') return undefined
      const conversation = this.openConversation(session, String(topic))
      conversation.mark(session.user, what, Number(seq))
      this.notifySubscribers(conversation, session, (user) => ({
        info: { topic: conversation.topicFor(user), from: session.user, what, seq },
      }))
      return undefined
    },
  }

  private removeMember({ id, members }: Conversation, user: string): void {
    members.delete(user)
    for (const session of this.sessions) {
      if (session.user !== user || !session.attached.delete(id)) continue
      session.sendPacket({ ctrl: { topic: id, code: 205, text: 'evicted', ts: this.time(), params: { unsub: true } } })
    }
    this.notifyUser(user, { pres: { topic: 'me', src: id, what: 'gone' } })
  }

  /** Sends the message to members who have the conversation open, and a notification to the other members. */
  private deliver(session: Session, { topic, noecho }: Fields): void {
    const conversation = this.openConversation(session, String(topic))
    const message = conversation.messages.at(-1)
    if (!message) return
    const createPacket = (user: string): Packet => ({ data: { topic: conversation.topicFor(user), ...message } })
    if (!noecho) session.sendPacket(createPacket(session.user))
    this.notifySubscribers(conversation, session, createPacket)
    for (const user of conversation.members.keys()) {
      const src = conversation.topicFor(user)
      const presence = { topic: 'me', src, what: 'msg', seq: message.seq, act: message.from }
      this.notifyUser(user, { pres: presence }, ({ attached }) => !attached.has(conversation.id))
    }
  }

  private sendMeta(session: Session, { id, topic, what, data, sub }: Fields): void {
    const requestedParts = String(what ?? '').split(' ')
    const conversation = topic === 'me' ? undefined : this.openConversation(session, String(topic))
    const meta: Fields = {}
    if (requestedParts.includes('sub')) {
      meta.sub = conversation ? this.members(conversation) : this.topics(session.user, recordOf(sub).topic)
    }
    if (requestedParts.includes('desc')) {
      meta.desc = conversation ? this.describe(conversation, session.user) : { public: this.nameOf(session.user) }
    }
    const isEmpty = Array.isArray(meta.sub) && meta.sub.length === 0 && !meta.desc
    if (isEmpty) this.reply(session, { id, topic }, 204, { params: { what: 'sub' } })
    else if (Object.keys(meta).length > 0) session.sendPacket({ meta: { id, topic, ts: this.time(), ...meta } })

    if (!conversation || !requestedParts.includes('data')) return
    const page = conversation.page(recordOf(data))
    page.forEach((message: ChatMessage) => session.sendPacket({ data: { topic, ...message } }))
    this.reply(session, { id, topic }, 208, { params: { what: 'data', count: page.length } })
  }

  private topics(user: string, requestedTopic: unknown): Fields[] {
    return this.conversationsOf(user)
      .map((conversation) => this.describe(conversation, user))
      .filter(({ topic }) => !requestedTopic || topic === requestedTopic)
  }

  private describe(conversation: Conversation, user: string): Fields {
    const topic = conversation.topicFor(user)
    const { seq, touched } = conversation
    const readState = conversation.members.get(user)
    const online = topic.startsWith('usr') && this.isOnline(topic)
    const name = topic.startsWith('usr') ? this.nameOf(topic) : { fn: conversation.groupName }
    return { topic, public: name, updated: touched, touched, seq, ...readState, online, acs: RIGHTS }
  }

  private members(conversation: Conversation): Fields[] {
    return [...conversation.members].map(([user, readState]) => {
      return { user, public: this.nameOf(user), ...readState, acs: rightsIn(conversation, user) }
    })
  }

  /**
   * Returns the conversation with this topic. If there is none, the id of a user starts a conversation with them, and a
   * new name such as "new1" creates a group.
   */
  private openConversation({ user }: Session, topic: string): Conversation {
    if (!user) throw new ChatError(401, 'authentication required')
    if (topic.startsWith('usr') && !this.nameOf(topic)) throw new ChatError(404, 'user not found')
    const id = topic.startsWith('usr') ? [user, topic].sort().join() : topic
    const existing = this.conversations.get(id)
    if (existing?.members.has(user)) return existing
    if (existing || topic.startsWith('grp')) throw new ChatError(404, 'topic not found')

    const isGroup = !topic.startsWith('usr')
    const conversation = new Conversation(
      isGroup ? this.newGroupID() : id,
      isGroup ? [user] : [user, topic],
      this.time(),
    )
    this.addConversation(conversation)
    return conversation
  }

  private conversationsOf(user: string): Conversation[] {
    return [...this.conversations.values()].filter(({ members }) => members.has(user))
  }

  private contactsOf(user: string): string[] {
    return this.conversationsOf(user)
      .map((conversation) => conversation.topicFor(user))
      .filter((topic) => topic.startsWith('usr'))
  }

  private isOnline(user: string): boolean {
    return [...this.sessions].some((session) => session.user === user && session.attached.has('me'))
  }

  private nameOf(user: string): { fn: string } | undefined {
    const account = [...this.accounts.values()].find((one) => one.user === user)
    return account && { fn: account.name }
  }

  private broadcastPresence(user: string, what: 'on' | 'off'): void {
    for (const peer of this.contactsOf(user)) this.notifyUser(peer, { pres: { topic: 'me', src: user, what } })
  }

  private notifyUser(user: string, packet: Packet, isRecipient: (session: Session) => boolean = () => true): void {
    for (const session of this.sessions) {
      if (session.user === user && session.attached.has('me') && isRecipient(session)) session.sendPacket(packet)
    }
  }

  private notifySubscribers({ id }: Conversation, from: Session, createPacket: (user: string) => Packet): void {
    for (const session of this.sessions) {
      if (session !== from && session.attached.has(id)) session.sendPacket(createPacket(session.user))
    }
  }

  private time(): string {
    return this.now().toISOString()
  }
}

function rights(mode: string): Fields {
  return { want: mode, given: mode, mode }
}

function rightsIn({ owner }: Conversation, user: string): Fields {
  return user === owner ? OWNER_RIGHTS : RIGHTS
}

class ChatError extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}

function readSecret(secret: unknown): [login: string, password: string] {
  const [login = '', ...password] = Buffer.from(String(secret), 'base64').toString().split(':')
  return [login, password.join(':')]
}

function recordOf(value: unknown): Fields {
  return typeof value === 'object' && value !== null ? (value as Fields) : {}
}

function nameIn(desc: unknown): string {
  return String(recordOf(recordOf(desc).public).fn ?? '')
}
