import { describe, expect, test } from 'vitest'
import { serializeQuery } from '@/store/requests/query'
import { listRows, readQuery, type Fields } from './query'

const orders = [
  { id: 'a', state: 'opening', volume: 20.1, time: '2024-05-20T23:30:00+08:00', site: { name: '湘湖' }, note: '' },
  { id: 'b', state: 'opening', volume: 100, time: '2024-05-20T16:00:00Z', site: { name: '钱江' }, note: 'C30 早强' },
  { id: 'c', state: 'done', volume: 9, time: '2024-05-19T08:00:00+08:00', site: { name: '滨海' }, note: null },
  { id: 'd', state: 'signing', volume: 0.2, time: '', site: {}, pumps: [{ type: 'car' }, { type: 'fixed' }] },
]

const ids = (query: Fields): string =>
  listRows(orders, query, { relations: { Recipe: [{ orderID: 'b', state: 'enabled' }] } })
    .data.map(({ id }) => id)
    .join('')

describe('a filter', () => {
  test.each<[string, Fields, string]>([
    ['one value', { state: 'opening' }, 'ab'],
    ['one of a list', { state: ['done', 'signing'] }, 'cd'],
    ['an empty list restricts nothing', { state: [], 'time@BETWEEN': [] }, 'abcd'],
    ['empty text: empty or missing', { note: '' }, 'acd'],
    ['all members at once', { state: 'opening', volume: 100 }, 'b'],
    ['a dotted name', { 'site.name': '钱江' }, 'b'],
    ['a dotted name through a list', { 'pumps.type': 'fixed' }, 'd'],
    ['not in', { 'state@NOT IN': ['opening', 'done'] }, 'd'],
    ['unlike, also when missing', { 'pumps.type@<>': 'car' }, 'abc'],
    ['numbers between, not texts', { 'volume@BETWEEN': [9, 100] }, 'abc'],
    [
      'dates between, whatever their offset',
      { 'time@BETWEEN': ['2024-05-20T00:00:00+08:00', '2024-05-20T23:59:59+08:00'] },
      'a',
    ],
    ['either', { $or: [{ state: 'done' }, { $and: [{ state: 'opening' }, { volume: 100 }] }] }, 'bc'],
    ['a related row', { 'Recipe@EXISTS': { 'Recipe.orderID': '@id', 'Recipe.state': 'enabled' } }, 'b'],
    ['no related row', { 'Recipe@NOT EXISTS': { 'Recipe.orderID': '@id', 'Recipe.state': 'enabled' } }, 'acd'],
    ['no related row in that state', { 'Recipe@NOT EXISTS': { orderID: '@id', state: 'new' } }, 'abcd'],
  ])('%s', (_, filter, expected) => {
    expect(ids({ filter })).toBe(expected)
  })
})

test('rows can be sorted by several fields, Chinese by pronunciation and numbers by value', () => {
  expect(ids({ sort: 'state,-volume' })).toBe('cbad')
  expect(ids({ sort: '-volume' })).toBe('bacd')
  expect(ids({ sort: 'site.name' })).toBe('dcba')
  expect(ids({ sort: '-time' })).toBe('bacd')
})

test('a page includes the total and the sums of all matching rows', () => {
  const query = { filter: { state: ['opening', 'done'] }, sort: 'volume', skip: 1, limit: 1, gather: ['volume'] }
  expect(listRows(orders, { ...query, select: { id: 1 } })).toEqual({
    data: [{ id: 'a' }],
    total: 3,
    gatherResult: { volume: 129.1 },
  })
  expect(ids({ limit: -1 })).toBe('abcd')
  expect(ids({ limit: '0', skip: '2' })).toBe('cd')
  expect(ids({ keyword: ' c30 ' })).toBe('b')
})

test('a query that the app has serialized is parsed unchanged', () => {
  const query = {
    keyword: '[1] 早强&+',
    gather: JSON.stringify(['volume']),
    filter: { state: ['opening'], $or: [{ 'a.b@<>': 1 }] },
    type: ['prd_task@pour_way', 'x'],
    limit: -1,
  }
  const address = new URLSearchParams(serializeQuery(query))
  expect(readQuery(address)).toEqual({ ...query, gather: ['volume'], limit: '-1' })
})
