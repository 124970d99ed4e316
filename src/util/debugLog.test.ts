import { expect, test } from 'vitest'
import { printable } from './debugLog'

const reply = { status: 400, data: { token: 'S3CRET' }, config: { headers: { Authorization: 'Bearer S3CRET' } } }

test.each([
  [
    'a flow',
    [{ id: 'eLogin', funcName: 'funcLogin', params: { password: 'S3CRET' } }],
    '[{"id":"eLogin","funcName":"funcLogin"}]',
  ],
  ['a record', { token: 'S3CRET', vcode: 1234, taskID: 't1', headers: { id: 'S3CRET' } }, '{"taskID":"t1"}'],
  ['a component', { $el: null, name: 'S3CRET' }, '"[component]"'],
  [
    'a failure',
    Object.assign(new Error('user locked'), { prefix: 'login:', response: reply }),
    '"login: 400 user locked"',
  ],
  ['an address', 'GET /fs/a.png?token=S3CRET&thumb=1', '"GET /fs/a.png?token=***&thumb=1"'],
  ['a header', 'Authorization: Bearer S3CRET', '"Authorization: Bearer ***"'],
  ['a body', '{"password":"S3CRET","id":"u1"}', String.raw`"{\"password\":\"***\",\"id\":\"u1\"}"`],
])('%s is printed without secrets', (_what, message, expected) => {
  expect(JSON.stringify(printable(message))).toBe(expected)
})
