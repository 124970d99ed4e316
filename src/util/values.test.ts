import { expect, test } from 'vitest'
import {
  compareForBottomNav,
  formatNum,
  groupThousands,
  isJSON,
  keepOneDecimal,
  keepTwoDecimal,
  encodePathSegment,
} from './values'

// Halves are rounded up, also below zero. The computer stores 1.005 as a slightly smaller number.
test.each([
  ['3.14159', 3.14],
  [1.005, 1],
  [0.125, 0.13],
  [-0.125, -0.12],
])('rounds %s to two decimals: %s', (value, expected) => expect(keepTwoDecimal(value)).toBe(expected))

test.each([
  [12345.67, '12,345.7'],
  [999.96, '1,000'],
  [1234567.25, '1,234,567.3'],
  [86, '86'],
  [0, 0],
  [-1234.25, -1234.2],
])('rounds %s to one decimal and shows %s', (value, shown) => expect(formatNum(keepOneDecimal(value))).toBe(shown))

test('groups the digits of all numbers in a text, and leaves grouped ones unchanged', () =>
  expect(groupThousands('毛利:-12345.67891万元 1,234车/850方')).toBe('毛利:-12,345.67891万元 1,234车/850方'))

test('encodes an id as one segment of a path', () => expect(encodePathSegment('a/b?c#d')).toBe('a%2Fb%3Fc%23d'))

test('sorts buttons by numeric value, even if the number is a text', () => {
  const sorted = [{ id: '10' }, { id: 9 }, { id: '2' }].sort(compareForBottomNav('id'))
  expect(sorted.map(({ id }) => Number(id))).toEqual([2, 9, 10])
})

test('accepts only texts that can be parsed as JSON', () =>
  expect(['{}', '{', 1].map(isJSON)).toEqual([true, false, false]))
