import { expect, test } from 'vitest'
import { stockLines, stockOption } from './stock'

const cement = {
  mixerID: '',
  code: 'S1',
  name: '水泥仓',
  sysMaterial: { materialTypeName: '水泥' },
  presentQuantity: 36500,
  maxQuantity: 50000,
  minQuantityWarning: 10000,
  maxQuantityWarning: 40000,
}

const [BLUE, RED] = ['rgba(60, 144, 247, 1)', 'rgba(212, 48, 48, 1)']

test.each([
  ['within its range', {}, 73, BLUE],
  ['above its maximum', { presentQuantity: 41000 }, 82, RED],
  ['below its minimum', { presentQuantity: 9000 }, 18, RED],
  ['less than a kilogram above its maximum', { presentQuantity: 40000.4 }, 80.0008, BLUE],
  ['of unknown capacity', { maxQuantity: 0 }, 0, BLUE],
])('draws the bar of a stock that is %s', (_what, fields, value, color) => {
  const [series] = stockOption([{ ...cement, ...fields }]).series
  expect(series?.data).toEqual([{ value: expect.closeTo(value), itemStyle: { color } }])
})

test('rounds half a kilogram up', () =>
  expect(stockLines({ ...cement, presentQuantity: 1500.5 })).toEqual([
    'S1 - 水泥仓',
    '类型：水泥',
    '库存：1.501吨',
    '安全范围：10~40吨',
  ]))
