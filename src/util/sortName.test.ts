import { expect, it } from 'vitest'
import { sortName } from './sortName'

it('sorts names in Latin letters and numbers before Chinese names', () => {
  // U+0080 is the last character that counts as Latin.
  const names = [undefined, '\u0081', '王建国', '', 'Zoe', '\u0080', '3号', 'Adam']
  const sorted = names.sort(sortName)
  expect(sorted.slice(0, 4).sort()).toEqual(['3号', 'Adam', 'Zoe', '\u0080'])
  expect(sorted.indexOf('Adam')).toBeLessThan(sorted.indexOf('Zoe'))
})
