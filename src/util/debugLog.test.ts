import { expect, test } from 'vitest'
import { toLogText } from './debugLog'

const reply = { status: 400, data: { token: 'S3CRET' }, config: { headers: { Authorization: 'Bearer S3CRET' } } }

test.each([
  ['a record', { token: 'S3CRET', taskID: 't1' }, '[record]'],
  [
    'an error',
    Object.assign(new Error('user locked'), { prefix: 'login:', response: reply }),
    'login: 400 user locked',
  ],
  ['a URL', 'GET /fs/a.png?token=S3CRET&thumb=1', 'GET /fs/a.png?token=***&thumb=1'],
  ['a header', 'Authorization: Bearer S3CRET', 'Authorization: Bearer ***'],
  ['a body', '{"password":"S3CRET","id":"u1"}', '{"password":"***","id":"u1"}'],
])('%s is printed without secrets', (_, message, expected) => {
  expect(toLogText(message)).toBe(expected)
})
