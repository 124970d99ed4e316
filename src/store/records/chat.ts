/** A user who has a chat account. */
export interface ChatPeer {
  /** Chat user id, also the topic of a one-to-one conversation with this person. */
  userID: string
  userName: string
  /** Mobile number. */
  userAccount: string
}

export interface ChatAccount extends ChatPeer {
  pwd: string
}

/** A message of a conversation as the chat client delivers it. */
export interface ChatMessage {
  /** Position in the conversation. */
  seq: number
  /** Chat user id of the sender. */
  from: string
  ts: string | Date
  /** A string, or an object for pictures and formatted text. */
  content: string | object
  head?: { mime?: string; attachments?: unknown }
}

/** A message that the server may or may not have received. */
export interface SentMessage {
  /** Undefined for a picture. */
  text?: string
  /** Sequence number of the newest message before this one. */
  after: number
}

/** The text in the input of a conversation. */
export interface ChatDraft {
  text: string
  /** Set if the user has already tried to send a text. */
  unconfirmed?: SentMessage
}
