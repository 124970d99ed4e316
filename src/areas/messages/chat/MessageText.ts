import { h, type FunctionalComponent, type VNodeChild } from 'vue'
import { platform } from '@/platform'
import { pictureOf } from './emoji'
import { readMessage, type TextPart } from './readMessage'

/** Renders the text of a chat message with its formats and emoji. */
export const MessageText: FunctionalComponent<{ content: string }> = ({ content }) => readMessage(content).map(shown)
MessageText.props = ['content']

function shown(part: TextPart): VNodeChild {
  if (typeof part === 'string') return part
  if ('emoji' in part) return h('img', { class: 'emoji', src: pictureOf(part.emoji), alt: part.emoji })
  const { tag, href, parts } = part
  return h(tag, href ? { href, onClick: (event: Event) => follow(event, href) } : {}, parts.map(shown))
}

/** Opens links in the system's browser, so that the app stays on its screen. */
function follow(event: Event, address: string): void {
  event.preventDefault()
  void platform.opener.inSystemBrowser(address)
}
