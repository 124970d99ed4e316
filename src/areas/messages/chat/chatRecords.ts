import type { ChatMessage } from '@/store/records/chat'
import { IsoDateUtil } from '@/util/isoDateUtil'

/** A member of a conversation, with the color of their avatar. */
export interface ChatPerson {
  userID: string
  userName: string
  color: string
}

/** A message as the conversation displays it. */
interface ChatRecord {
  /** 1 for the user's own messages, 2 for those of others. */
  from: 1 | 2
  /** "pic" is a JPEG picture with base64 content. */
  type: 'text' | 'pic'
  seq: number
  time: string
  person: ChatPerson
  content: string
}

/** Returns the messages of these people in order, without those that are neither text nor picture. */
export function chatRecords(
  messages: readonly ChatMessage[],
  ownUserID: string,
  people: readonly ChatPerson[],
): ChatRecord[] {
  const records = messages.flatMap((message): ChatRecord[] => {
    const person = people.find(({ userID }) => userID === message.from)
    const body = getBody(message)
    if (!person || !body) return []
    const time = IsoDateUtil.time2LocalTimeSecond(message.ts)
    return [{ from: person.userID === ownUserID ? 1 : 2, seq: message.seq, time, person, ...body }]
  })
  return records.sort((a, b) => a.seq - b.seq)
}

/**
 * The fields of pictures and formatted texts that are used here. Other apps also write to this chat, so any field may be
 * missing.
 */
interface MessageContent {
  txt?: unknown
  head?: { mime?: unknown }
  content?: { ent?: { data?: { val?: unknown } }[] }
}

const FORMATTED = 'text/x-drafty'

function getBody({ content, head }: ChatMessage): Pick<ChatRecord, 'type' | 'content'> | undefined {
  if (typeof content === 'string') return { type: 'text', content }
  const { txt, head: innerHead, content: inner }: MessageContent = content ?? {}
  // A formatted text of a single character is a placeholder for content that is not shown.
  if (head?.mime === FORMATTED && !head.attachments && typeof txt === 'string' && txt.length > 1) {
    return { type: 'text', content: txt }
  }
  const picture = !head && innerHead?.mime === FORMATTED ? inner?.ent?.[0]?.data?.val : undefined
  return typeof picture === 'string' ? { type: 'pic', content: picture } : undefined
}
