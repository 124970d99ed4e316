import { lastOf } from '@/util/values'
import { EMOJI, EXPS } from './emoji'

/** A text, an emoji that is shown as a picture, or a formatted part. */
export type TextPart = string | { emoji: string } | Formatted

interface Formatted {
  tag: string
  /** Address of a link. */
  href?: string
  parts: TextPart[]
}

/** The tags that the chat's own input writes; all other markup is shown as text. */
const TAG_PATTERN = /(<\/?(?:p|br|strong|em|u|s|a)(?:\s[^<>]*)?>)/
/** Tags that are open at the same time. Further ones are shown as text, because thousands would freeze the reader. */
const MAX_OPEN_TAGS = 20
const ENTITIES: Readonly<Record<string, string>> = { lt: '<', gt: '>', amp: '&', quot: '"', nbsp: '\u00a0', '#39': "'" }
/** Codes and emoji with a picture. Followed by a skin tone or a joiner they are others, which only the phone knows. */
const EMOJI_PATTERN = new RegExp(
  `(${[...Object.keys(EXPS), ...EMOJI].map(escaped).join('|')})(?![\\u{1f3fb}-\\u{1f3ff}\\u200d])`,
  'u',
)

/** Splits a message into parts, which are shown one by one and never inserted as markup. */
export function readMessage(content: string): TextPart[] {
  const root: Formatted = { tag: '', parts: [] }
  const open = [root]
  for (const piece of content.split(TAG_PATTERN)) {
    const { parts } = lastOf(open) ?? root
    const [, end, tag = ''] = /^<(\/?)(\w+)/.exec(TAG_PATTERN.test(piece) ? piece : '') ?? []
    const begun = open.map((part) => part.tag).lastIndexOf(tag)
    if (!tag || (end ? begun < 1 : open.length > MAX_OPEN_TAGS)) {
      parts.push(...readText(piece))
    } else if (end) {
      open.splice(begun)
    } else {
      const part: Formatted = { tag, href: tag === 'a' ? linkIn(piece) : undefined, parts: [] }
      parts.push(part)
      if (tag !== 'br') open.push(part)
    }
  }
  return root.parts
}

function linkIn(tag: string): string | undefined {
  const address = decoded(/\shref="([^"]*)"/.exec(tag)?.[1] ?? '')
  if (/^https?:\/\//i.test(address)) return address
  // People also type an address without "https://".
  return /^[^\s:/?#.]+(\.[^\s:/?#.]+)+(:\d+)?([/?#]|$)/.test(address) ? `https://${address}` : undefined
}

function readText(text: string): TextPart[] {
  return decoded(text)
    .split(EMOJI_PATTERN)
    .filter(Boolean)
    .map((part) => (EMOJI_PATTERN.test(part) ? { emoji: EXPS[part] ?? part } : part))
}

function decoded(text: string): string {
  return text.replace(/&(#?\w+);/g, (entity, name: string) => ENTITIES[name] ?? entity)
}

function escaped(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&')
}
