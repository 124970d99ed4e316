/** A conversation as the chat server lists it. */
export interface ChatTopic {
  /** Begins with "usr" for a one-to-one conversation: then it is the peer's chat user id. */
  topic: string
  /** Name of the peer or of the group. */
  public?: { fn?: string }
  /** Time of the last message, or of the creation if there is none. */
  touched?: string | Date
  /** Whether the other user is online or, for a group, whether any member has it open. */
  online?: boolean
  /** Absent when everything is read. */
  unread?: number
}

/** A participant in a conversation. */
export interface ChatMember {
  /** Chat user id. */
  user: string
  public?: { fn?: string }
  /** Number of the last message that this member has read. */
  read?: number
  acs?: { isOwner(): boolean }
}
