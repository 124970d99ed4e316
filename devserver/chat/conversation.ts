export interface ChatMessage {
  seq: number
  from: string
  ts: string
  head: unknown
  content: unknown
}

/** Numbers of the last messages that a member has received and read. */
interface ReadState {
  recv: number
  read: number
}

/** A conversation of two people or of a group, with its messages. */
export class Conversation {
  groupName = ''
  /** User who created the group; undefined for a conversation of two. */
  readonly owner: string | undefined
  readonly members = new Map<string, ReadState>()
  readonly messages: ChatMessage[] = []

  constructor(
    readonly id: string,
    members: readonly string[],
    public touched: string,
  ) {
    members.forEach((user) => this.addMember(user))
    if (id.startsWith('grp')) [this.owner] = members
  }

  get seq(): number {
    return this.messages.length
  }

  /** Returns the topic by which a member refers to this conversation: the id of the group, or of the other user. */
  topicFor(user: string): string {
    if (this.id.startsWith('grp')) return this.id
    return [...this.members.keys()].find((member) => member !== user) ?? user
  }

  addMember(user: string): void {
    if (!this.members.has(user)) this.members.set(user, { recv: 0, read: 0 })
  }

  add(fields: Omit<ChatMessage, 'seq'>): ChatMessage {
    const message = { seq: this.seq + 1, ...fields }
    this.messages.push(message)
    this.touched = fields.ts
    this.mark(fields.from, 'read', message.seq)
    return message
  }

  /** Records that a member has received or read the messages up to this number. */
  mark(user: string, field: keyof ReadState, seq: number): void {
    const readState = this.members.get(user)
    if (readState) readState[field] = Math.max(readState[field], seq)
  }

  /** Returns the last `limit` messages, newest first. Their numbers are at least `since` and less than `before`. */
  page({
    since = 0,
    before = Infinity,
    limit = 24,
  }: {
    since?: number
    before?: number
    limit?: number
  }): ChatMessage[] {
    return this.messages
      .filter(({ seq }) => seq >= since && seq < before)
      .slice(-limit)
      .reverse()
  }
}
