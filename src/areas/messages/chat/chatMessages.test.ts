import { expect, it } from 'vitest'
import type { ChatMessage } from '@/store/records/chat'
import { withColors } from './avatars'
import { chatRecords } from './chatRecords'
import { parseMessage } from './parseMessage'
import { parseWaybillLink, formatWaybillLink } from './waybillLink'

it.each([
  ['5 < 6 & 7 > 2', ['5 < 6 & 7 > 2']],
  ['<p>&lt;b&gt; &amp;lt;</p>', [{ tag: 'p', parts: ['<b> &lt;'] }]],
  ['<img src=x onerror=alert(1)>', ['<img src=x onerror=alert(1)>']],
  ['<p onclick="x()">a<br>b</p></p>', [{ tag: 'p', parts: ['a', { tag: 'br', parts: [] }, 'b'] }, '</p>']],
  [
    '<p><strong>a<em>b</strong>c</p>',
    [{ tag: 'p', parts: [{ tag: 'strong', parts: ['a', { tag: 'em', parts: ['b'] }] }, 'c'] }],
  ],
  [
    '<a href="https://x.cn/?a=1&amp;b=2" target="_blank">x</a>',
    [{ tag: 'a', href: 'https://x.cn/?a=1&b=2', parts: ['x'] }],
  ],
  ['<a href="www.x.cn/a">x</a>', [{ tag: 'a', href: 'https://www.x.cn/a', parts: ['x'] }]],
  ['<a href="javascript:alert(1)">x</a>', [{ tag: 'a', parts: ['x'] }]],
  ['<a href="&#106;avascript:alert(1)">x</a>', [{ tag: 'a', parts: ['x'] }]],
  // Codes that differ only in case, a code next to a character, an incomplete code, and an emoji with a skin tone.
  ['/::D/::d', [{ emoji: '😁' }, { emoji: '🤔' }]],
  ['哭/::<', ['哭', { emoji: '😭' }]],
  ['<p>/::</p>', [{ tag: 'p', parts: ['/::'] }]],
  ['👋👋🏽', [{ emoji: '👋' }, '👋🏽']],
])('parses %s', (content, parts) => {
  expect(JSON.parse(JSON.stringify(parseMessage(content)))).toEqual(parts)
})

it('shows tags as text beyond the maximum nesting depth', () => {
  const parts = JSON.stringify(parseMessage(`${'<p>'.repeat(3000)}a`))
  expect(parts.split('"tag"')).toHaveLength(21)
  expect(parts).toContain('<p>')
})

it('finds the waybill that a message links to, and ignores other texts', () => {
  const link = { taskDetailNo: 'F-7', waybillID: 'w1', orderID: 'o_2' }
  expect(parseWaybillLink(formatWaybillLink(link))).toEqual({
    text: '【我想和你讨论一下有关于货单编号为F-7的事情，点击该条消息查看详情】',
    link,
  })
  expect(parseWaybillLink('@#1#@ @#2#@')).toBeUndefined()
  expect(parseWaybillLink('@#1#@ @#../admin#@ @#3#@')).toBeUndefined()
})

it('shows the text and picture messages of known people in order', () => {
  const people = withColors([
    { userID: 'usrA', userName: '李大勇' },
    { userID: 'usrB', userName: '李小勇' },
  ])
  const formatted = { mime: 'text/x-drafty' }
  const picture = { head: formatted, content: { ent: [{ data: { val: 'AAAA' } }] } }
  const inputs: Partial<ChatMessage>[] = [
    { seq: 4, content: picture },
    { seq: 1, from: 'usrB', content: '到了' },
    { seq: 2, content: { txt: '好的' }, head: formatted },
    { seq: 3, content: { txt: ' ' }, head: formatted },
    { seq: 5, from: 'usrC', content: '谁' },
    { seq: 6, content: { ent: null } },
  ]
  const messages = inputs.map((fields) => ({ from: 'usrA', ts: '2024-05-20T10:00:00+08:00', ...fields }) as ChatMessage)
  expect(chatRecords(messages, 'usrA', people)).toMatchObject([
    { seq: 1, from: 2, type: 'text', content: '到了', person: { userName: '李小勇', color: '#c0f' } },
    { seq: 2, from: 1, type: 'text', content: '好的', time: '2024-05-20 10:00:00', person: { color: '#74e' } },
    { seq: 4, from: 1, type: 'pic', content: 'AAAA' },
  ])
})
