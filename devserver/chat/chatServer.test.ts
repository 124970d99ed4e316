import { expect, test } from 'vitest'
import { ChatServer } from './chatServer'

test('a new group does not replace an existing one after another group was deleted', () => {
  const replies: { ctrl: { code: number; topic: string } }[] = []
  const { receive } = new ChatServer().connect((text) => replies.push(JSON.parse(text)))
  const send = (packet: object) => {
    receive(JSON.stringify(packet))
    return replies.at(-1)?.ctrl
  }
  const createGroup = (name: string) => send({ sub: { topic: name } })?.topic
  send({ acc: { secret: btoa('anna:secret') } })
  const [first, second] = [createGroup('new1'), createGroup('new2')]
  expect(send({ del: { what: 'topic', topic: first } })?.code).toBe(200)
  expect([first, second]).not.toContain(createGroup('new3'))
})
