import { lastOf } from '@/util/values'
import { EMOJI, EMOJI_CODES } from './emoji'

/** A text, an emoji that is shown as a picture, or a formatted part. */
export type TextPart = string | { emoji: string } | Formatted

interface Formatted {
  tag: string
  /** Address of a link. */
  href?: string
  parts: TextPart[]
}

/** Tags that the chat's own input writes. All other markup is shown as text. */
const TAG_PATTERN = /(<\/?(?:p|br|strong|em|u|s|a)(?:\s[^<>]*)?>)/
/** Maximum nesting depth. Deeper tags are shown as text, because thousands of them would freeze the page. */
const MAX_OPEN_TAGS = 20
const ENTITIES: Readonly<Record<string, string>> = { lt: '<', gt: '>', amp: '&', quot: '"', nbsp: '\u00a0', '#39': "'" }
/** Codes and emoji that have a picture. A skin tone or a joiner makes them other emoji, which have no picture. */
const EMOJI_PATTERN = new RegExp(
  `(${[...Object.keys(EMOJI_CODES), ...EMOJI].map(escapeRegExp).join('|')})(?![\\u{1f3fb}-\\u{1f3ff}\\u200d])`,
  'u',
)

/** Splits a message into parts. They are rendered as elements and never inserted as HTML. */
export function parseMessage(content: string): TextPart[] {
  const root: Formatted = { tag: '', parts: [] }
  const open = [root]
  for (const piece of content.split(TAG_PATTERN)) {
    const { parts } = lastOf(open) ?? root
    const [, slash, tag = ''] = /^<(\/?)(\w+)/.exec(TAG_PATTERN.test(piece) ? piece : '') ?? []
    const openIndex = open.map((part) => part.tag).lastIndexOf(tag)
    if (!tag || (slash ? openIndex < 1 : open.length > MAX_OPEN_TAGS)) {
      parts.push(...parseText(piece))
    } else if (slash) {
      open.splice(openIndex)
    } else {
      const part: Formatted = { tag, href: tag === 'a' ? getLinkUrl(piece) : undefined, parts: [] }
      parts.push(part)
      if (tag !== 'br') open.push(part)
    }
  }
  return root.parts
}

function getLinkUrl(tag: string): string | undefined {
  const address = decodeEntities(/\shref="([^"]*)"/.exec(tag)?.[1] ?? '')
  if (/^https?:\/\//i.test(address)) return address
  // Users also type addresses without "https://".
  return /^[^\s:/?#.]+(\.[^\s:/?#.]+)+(:\d+)?([/?#]|$)/.test(address) ? `https://${address}` : undefined
}

function parseText(text: string): TextPart[] {
  return decodeEntities(text)
    .split(EMOJI_PATTERN)
    .filter(Boolean)
    .map((part) => (EMOJI_PATTERN.test(part) ? { emoji: EMOJI_CODES[part] ?? part } : part))
}

function decodeEntities(text: string): string {
  return text.replace(/&(#?\w+);/g, (entity, name: string) => ENTITIES[name] ?? entity)
}

function escapeRegExp(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&')
}
