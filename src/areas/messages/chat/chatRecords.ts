import type { ChatMessage } from '@/store/records/chat'
import { IsoDateUtil } from '@/util/isoDateUtil'

/** Somebody who takes part in a conversation, with his color. */
export interface ChatPerson {
  userID: string
  userName: string
  color: string
}

/** A message as the conversation shows it. */
interface ChatRecord {
  /** 1 for the user's own messages, 2 for those of others. */
  from: 1 | 2
  /** "pic" is a JPEG picture, whose content is base64 text. */
  type: 'text' | 'pic'
  seq: number
  time: string
  person: ChatPerson
  content: string
}

/** The messages of these people in their order; whatever is neither text nor picture is left out. */
export function chatRecords(
  messages: readonly ChatMessage[],
  own: string,
  people: readonly ChatPerson[],
): ChatRecord[] {
  const records = messages.flatMap((message): ChatRecord[] => {
    const person = people.find(({ userID }) => userID === message.from)
    const said = contentOf(message)
    if (!person || !said) return []
    const time = IsoDateUtil.time2LocalTimeSecond(message.ts)
    return [{ from: person.userID === own ? 1 : 2, seq: message.seq, time, person, ...said }]
  })
  return records.sort((a, b) => a.seq - b.seq)
}

/** The parts of pictures and formatted texts that are read here. Other clients write them, so none can be relied on. */
interface Document {
  txt?: unknown
  head?: { mime?: unknown }
  content?: { ent?: { data?: { val?: unknown } }[] }
}

const FORMATTED = 'text/x-drafty'

function contentOf({ content, head }: ChatMessage): Pick<ChatRecord, 'type' | 'content'> | undefined {
  if (typeof content === 'string') return { type: 'text', content }
  const { txt, head: innerHead, content: inner }: Document = content ?? {}
  // A formatted text of one character only stands for something that is not shown.
  if (head?.mime === FORMATTED && !head.attachments && typeof txt === 'string' && txt.length > 1) {
    return { type: 'text', content: txt }
  }
  const picture = !head && innerHead?.mime === FORMATTED ? inner?.ent?.[0]?.data?.val : undefined
  return typeof picture === 'string' ? { type: 'pic', content: picture } : undefined
}
