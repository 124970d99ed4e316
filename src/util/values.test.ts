import { expect, test } from 'vitest'
import { compareForBottomNav, isJSON, keepTwoDecimal, pathPart } from './values'

test.each([
  ['3.14159', 3.14],
  [1.005, 1],
  [0.125, 0.13],
  [-0.125, -0.12],
])('%s keeps two decimals as %s', (value, expected) => expect(keepTwoDecimal(value)).toBe(expected))

test('an id stays one part of an address', () => expect(pathPart('a/b?c#d')).toBe('a%2Fb%3Fc%23d'))

test('buttons sort by the value of a number, also when it is a text', () => {
  const sorted = [{ id: '10' }, { id: 9 }, { id: '2' }].sort(compareForBottomNav('id'))
  expect(sorted.map(({ id }) => Number(id))).toEqual([2, 9, 10])
})

test('only a text that parses is JSON', () => expect(['{}', '{', 1].map(isJSON)).toEqual([true, false, false]))
