import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { accountBars, incomeBars } from './bars'
import { profitDrawing } from './profit'
import { toDisplayedRecords } from './riskRecords'
import { staffByMonth } from './staff'

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2024, 1, 3) })
})
afterEach(() => {
  vi.useRealTimers()
})

const on = (date: string, value: number) => [{ date, value }]

test.each([
  ['the profit of a month', 'thisYear', on('2024-01', 120.5), on('2024-01', 100.2), '1月 毛利率:16.8% 毛利:20.3万元'],
  [
    'the loss of a month, with a margin of 0',
    'lastYear',
    on('2023-12', 80),
    on('2023-12', 100),
    '12月 毛利率:0% 毛利:-20万元',
  ],
  [
    'the loss of a day, with a negative margin',
    'tenDays',
    on('2024-01-25', 80),
    on('2024-01-25', 100),
    '25号 毛利率:-25% 毛利:-20万元',
  ],
  ['the loss of a day without sales', 'tenDays', [], on('2024-02-03', 30.04), '3号 毛利率:0% 毛利:-30万元'],
  [
    '0 for today if the only sale was before the period',
    'tenDays',
    on('2024-01-24', 80),
    [],
    '3号 毛利率:0% 毛利:0万元',
  ],
  ['a notice if the sales data is missing', 'lastYear', undefined, on('2023-12', 100), '暂无数据'],
])('shows %s', (_case, period, dataSale, dataPurchase, text) => {
  expect(profitDrawing({ dataSale, dataPurchase }, period).summary?.join(' ')).toBe(text)
})

test("draws this year's profit only up to the current month", () => {
  const [margins, profits] = profitDrawing({ dataSale: on('2024-12', 5), dataPurchase: [] }, 'thisYear').option.series
  expect([margins?.data, profits?.data]).toEqual([
    [0, 0],
    [0, 0],
  ])
})

test.each([
  ['no data', undefined, ['0万', 0], ['0万', 0], ['0%', 0]],
  [
    'less than planned',
    { planIncomeAmount: 200_000, incomeAmount: 123_456 },
    ['20万', 1],
    ['12.35万', 0.61728],
    ['61.73%', 0.61728],
  ],
  ['more than planned', { planIncomeAmount: 80_000, incomeAmount: 100_000 }, ['8万', 0.8], ['10万', 1], ['125%', 1.25]],
  [
    'no plan, and a larger overdue amount',
    { incomeAmount: 50_000, overdueAmount: 100_000 },
    ['0万', 0],
    ['5万', 0.5],
    ['0%', 0],
  ],
])('shows the income of the month: %s', (_case, response, ...bars) => {
  expect(incomeBars(response).map(({ text, share }) => [text, share])).toEqual(bars)
})

test('the balance does not affect the length of the bars', () => {
  const response = { account_balance: 9_000_000.25, account_receivable: 400_000, account_paid: 100_000 }
  expect(accountBars(response).map(({ title, text, share }) => [title, text, share])).toEqual([
    ['账户余额', '9000000.3元', undefined],
    ['应付', '0万', 0],
    ['应收', '40万', 1],
    ['已付', '10万', 0.25],
    ['已收', '0万', 0],
  ])
})

test('months without a count repeat the last number of employees', () => {
  const counts = [...on('2024-02', 12), ...on('2024-03', 0), ...on('2024-05', 14)]
  expect(staffByMonth(counts)).toEqual([0, 12, 12, 12, 14, 14, 14, 14, 14, 14, 14, 14])
})

test('shows all fields of a record, and at most twenty records', () => {
  const fields = { date: '开庭日期', reason: '案由' }
  const records = Array.from({ length: 35 }, (_, index) => ({ sid: `${index}`, date: 'unknown', defendant: '甲' }))
  const shown = toDisplayedRecords([{ sid: 'a', date: '2019-03-05T00:00:00', reason: '纠纷' }, ...records], fields)
  expect(shown).toHaveLength(20)
  expect(shown.slice(0, 2)).toEqual([
    { sid: 'a', date: '2019-03-05', reason: '纠纷' },
    { sid: '0', date: '', reason: '' },
  ])
})
