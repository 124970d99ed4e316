import { h, type FunctionalComponent, type VNodeChild } from 'vue'
import { platform } from '@/platform'
import { pictureOf } from './emoji'
import { parseMessage, type TextPart } from './parseMessage'

/** Renders the text of a chat message with its formats and emoji. */
export const MessageText: FunctionalComponent<{ content: string }> = ({ content }) =>
  parseMessage(content).map(renderPart)
MessageText.props = ['content']

function renderPart(part: TextPart): VNodeChild {
  if (typeof part === 'string') return part
  if ('emoji' in part) return h('img', { class: 'emoji', src: pictureOf(part.emoji), alt: part.emoji })
  const { tag, href, parts } = part
  return h(tag, href ? { href, onClick: (event: Event) => openLink(event, href) } : {}, parts.map(renderPart))
}

/** Opens links in the system's browser, so that the app stays on its screen. */
function openLink(event: Event, url: string): void {
  event.preventDefault()
  void platform.opener.inSystemBrowser(url)
}
