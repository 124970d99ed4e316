import { expect, it } from 'vitest'
import { matchesSent } from './matchesSent'

it.each([
  ['a number may have become a text', { volume: '60.0' }, { volume: 60 }, true],
  ['a time may have another zone', { begin: '2024-05-20T02:00:00Z' }, { begin: '2024-05-20 10:00' }, true],
  [
    'lines may have another order',
    { lines: [{ id: 'b' }, { id: 'a', no: 1 }] },
    { lines: [{ id: 'a' }, { id: 'b' }] },
    true,
  ],
  ['one line does not stand for two', { lines: [{ id: 'a' }] }, { lines: [{ id: 'a' }, { id: 'b' }] }, false],
  ['another volume is another change', { volume: 75 }, { volume: 60 }, false],
])('compares a record with what was sent: %s', (_, record, sent, agreed) => {
  expect(matchesSent(record, sent)).toBe(agreed)
})

it('missing values match any sent value, unless all values are required', () => {
  expect(matchesSent({ volume: null }, { volume: 60, remark: '' })).toBe(true)
  expect(matchesSent({ volume: null }, { volume: 60 }, { all: true })).toBe(false)
  expect(matchesSent({ lines: [] }, { height: 0, remark: '' }, { all: true })).toBe(true)
  expect(matchesSent({ remark: '夜间施工' }, { remark: '' }, { all: true })).toBe(false)
})
