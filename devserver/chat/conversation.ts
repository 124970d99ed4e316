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
  /** User who opened the group; undefined for a conversation of two. */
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

  /** A group has one name for all members; in a conversation of two, each knows it by the other's id. */
  nameFor(user: string): string {
    if (this.id.startsWith('grp')) return this.id
    return [...this.members.keys()].find((member) => member !== user) ?? user
  }

  addMember(user: string): void {
    if (!this.members.has(user)) this.members.set(user, { recv: 0, read: 0 })
  }

  add(text: Omit<ChatMessage, 'seq'>): ChatMessage {
    const message = { seq: this.seq + 1, ...text }
    this.messages.push(message)
    this.touched = text.ts
    this.mark(text.from, 'read', message.seq)
    return message
  }

  mark(user: string, what: keyof ReadState, seq: number): void {
    const readState = this.members.get(user)
    if (readState) readState[what] = Math.max(readState[what], seq)
  }

  /** The newest messages from `since` to before `before`, newest first. */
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
