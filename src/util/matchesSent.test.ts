import { expect, it } from 'vitest'
import { matchesSent } from './matchesSent'

it.each([
  ['accepts a number that the server returns as text', { volume: '60.0' }, { volume: 60 }, true],
  [
    'accepts the same time in another time zone',
    { begin: '2024-05-20T02:00:00Z' },
    { begin: '2024-05-20 10:00' },
    true,
  ],
  [
    'accepts lines in another order',
    { lines: [{ id: 'b' }, { id: 'a', no: 1 }] },
    { lines: [{ id: 'a' }, { id: 'b' }] },
    true,
  ],
  ['rejects a list with fewer lines', { lines: [{ id: 'a' }] }, { lines: [{ id: 'a' }, { id: 'b' }] }, false],
  ['rejects another volume', { volume: 75 }, { volume: 60 }, false],
])('%s', (_, record, sent, expected) => {
  expect(matchesSent(record, sent)).toBe(expected)
})

it('missing values match any sent value, unless all values are required', () => {
  expect(matchesSent({ volume: null }, { volume: 60, remark: '' })).toBe(true)
  expect(matchesSent({ volume: null }, { volume: 60 }, { all: true })).toBe(false)
  expect(matchesSent({ lines: [] }, { height: 0, remark: '' }, { all: true })).toBe(true)
  expect(matchesSent({ remark: '夜间施工' }, { remark: '' }, { all: true })).toBe(false)
})
