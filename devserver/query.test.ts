import { describe, expect, test } from 'vitest'
import { serializeQuery } from '@/store/requests/query'
import { listRows, readQuery, type Fields } from './query'

const orders = [
  { id: 'a', state: 'opening', volume: 20.1, time: '2024-05-20T23:30:00+08:00', site: { name: '湘湖' }, note: '' },
  { id: 'b', state: 'opening', volume: 100, time: '2024-05-20T16:00:00Z', site: { name: '钱江' }, note: 'C30 早强' },
  { id: 'c', state: 'done', volume: 9, time: '2024-05-19T08:00:00+08:00', site: { name: '滨海' }, note: null },
  { id: 'd', state: 'signing', volume: 0.2, time: '', site: {}, pumps: [{ type: 'car' }, { type: 'fixed' }] },
]

const getMatchingIDs = (query: Fields): string =>
  listRows(orders, query, { relations: { Recipe: [{ orderID: 'b', state: 'enabled' }] } })
    .data.map(({ id }) => id)
    .join('')

describe('a filter', () => {
  test.each<[string, Fields, string]>([
    ['matches a single value', { state: 'opening' }, 'ab'],
    ['matches any value of a list', { state: ['done', 'signing'] }, 'cd'],
    ['ignores a condition with an empty list', { state: [], 'time@BETWEEN': [] }, 'abcd'],
    ['treats missing values as empty text', { note: '' }, 'acd'],
    ['requires all conditions', { state: 'opening', volume: 100 }, 'b'],
    ['compares the field of a nested record', { 'site.name': '钱江' }, 'b'],
    ['compares the fields of all records in a nested list', { 'pumps.type': 'fixed' }, 'd'],
    ['excludes the values of a list', { 'state@NOT IN': ['opening', 'done'] }, 'd'],
    ['excludes a value, but not rows without the field', { 'pumps.type@<>': 'car' }, 'abc'],
    ['compares the limits of a range as numbers', { 'volume@BETWEEN': [9, 100] }, 'abc'],
    [
      'compares dates with different UTC offsets',
      { 'time@BETWEEN': ['2024-05-20T00:00:00+08:00', '2024-05-20T23:59:59+08:00'] },
      'a',
    ],
    [
      'requires one of several conditions',
      { $or: [{ state: 'done' }, { $and: [{ state: 'opening' }, { volume: 100 }] }] },
      'bc',
    ],
    ['requires a related row', { 'Recipe@EXISTS': { 'Recipe.orderID': '@id', 'Recipe.state': 'enabled' } }, 'b'],
    [
      'requires that there is no related row',
      { 'Recipe@NOT EXISTS': { 'Recipe.orderID': '@id', 'Recipe.state': 'enabled' } },
      'acd',
    ],
    [
      'accepts fields of a related row without the name of the relation',
      { 'Recipe@NOT EXISTS': { orderID: '@id', state: 'new' } },
      'abcd',
    ],
  ])('%s', (_, filter, expected) => {
    expect(getMatchingIDs({ filter })).toBe(expected)
  })
})

test('rows can be sorted by several fields, Chinese by pronunciation and numbers by value', () => {
  expect(getMatchingIDs({ sort: 'state,-volume' })).toBe('cbad')
  expect(getMatchingIDs({ sort: '-volume' })).toBe('bacd')
  expect(getMatchingIDs({ sort: 'site.name' })).toBe('dcba')
  expect(getMatchingIDs({ sort: '-time' })).toBe('bacd')
})

test('a page has the requested rows and fields, and the total and the sums of all matching rows', () => {
  const query = { filter: { state: ['opening', 'done'] }, sort: 'volume', skip: 1, limit: 1, gather: ['volume'] }
  expect(listRows(orders, { ...query, select: { id: 1 } })).toEqual({
    data: [{ id: 'a' }],
    total: 3,
    gatherResult: { volume: 129.1 },
  })
  expect(getMatchingIDs({ limit: -1 })).toBe('abcd')
  expect(getMatchingIDs({ limit: '0', skip: '2' })).toBe('cd')
  expect(getMatchingIDs({ keyword: ' c30 ' })).toBe('b')
})

test('the server can parse a query that the app has serialized', () => {
  const query = {
    keyword: '[1] 早强&+',
    gather: JSON.stringify(['volume']),
    filter: { state: ['opening'], $or: [{ 'a.b@<>': 1 }] },
    type: ['prd_task@pour_way', 'x'],
    limit: -1,
  }
  const params = new URLSearchParams(serializeQuery(query))
  expect(readQuery(params)).toEqual({ ...query, gather: ['volume'], limit: '-1' })
})
