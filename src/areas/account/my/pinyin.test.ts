import { expect, it } from 'vitest'
import { RoleGroups } from '@/config/roles/roleGroups'
import { getSpell, sortByPinyin } from './pinyin'

it.each([
  [
    ['司机端', '车队端', 'BOSS端'],
    ['BOSS端', '车队端', '司机端'],
  ],
  [
    ['泵送端', '高管端', '调度端', '交易端', '车队端'],
    ['泵送端', '车队端', '调度端', '高管端', '交易端'],
  ],
  [
    ['材料司机端', '采购端', '材料端'],
    ['采购端', '材料端', '材料司机端'],
  ],
])('sorts %j by pinyin as %j', (titles, sorted) => {
  expect(sortByPinyin(titles.map((title) => ({ title }))).map(({ title }) => title)).toEqual(sorted)
})

it('has the pinyin of every character in the role titles', () => {
  const incomplete = Object.values(RoleGroups).filter(({ title }) => /[^\x20-\x7e]/.test(getSpell(title)))
  expect(incomplete).toEqual([])
})

it('lets the caller choose between several readings', () => {
  expect(getSpell('车A机')).toBe('[ju,che],A,ji')
  expect(getSpell('车A机', (_, readings) => readings.join('|'), ' ')).toBe('ju|che A ji')
})
