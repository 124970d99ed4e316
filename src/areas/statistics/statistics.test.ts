import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { StatisticsRow } from '@/store/records/statistics'
import { COMPLAINT_RATES, MIXING_LINE_UTILIZATION } from './rates'
import RingChart from './RingChart.vue'
import { daysOfMonth, hoursOfDay, monthsOfYear, salesOption, type SalesAxis } from './sales'
import { stockBlocks } from './stockBlocks'

const salesRow = (start: string, name: string, volume: number): StatisticsRow => ({
  name,
  start: `${start}:00:00+08:00`,
  values: { 'valid-cubic-amount': volume },
})

function getBars(axis: SalesAxis, rows: StatisticsRow[]): Record<string, unknown> {
  const [bars] = salesOption(rows, axis).series
  const volumes = bars?.data as number[]
  expect(volumes).toHaveLength(axis.labels.length)
  return Object.fromEntries(
    volumes.map((volume, index) => [axis.getPeriodName(index), volume]).filter(([, volume]) => volume),
  )
}

test('adds each sale to the bar of its time, even if earlier bars have no data', () => {
  expect(
    getBars(hoursOfDay(), [
      salesRow('2024-02-20T07', '2024-02-20 07', 10.25),
      salesRow('2024-02-20T09', '2024-02-20 09', 5),
      salesRow('2024-02-20T08', '2024-02-20 08', 1.22),
      salesRow('2024-02-20T23', '2024-02-20 23', 3),
    ]),
  ).toEqual({ '6:00~7:59': 10.3, '8:00~9:59': 6.2, '22:00~23:59': 3 })

  const leapDay = new Date('2024-02-29T10:30:00+08:00')
  const days = [salesRow('2024-02-03T00', '2024-02-03', 7), salesRow('2024-02-29T00', '2024-02-29', 8)]
  expect(getBars(daysOfMonth(leapDay), days)).toEqual({ '2月3号': 7, '2月29号': 8 })
  expect(
    getBars(monthsOfYear(), [salesRow('2024-03-01T00', '2024-03', 9), salesRow('2024-05-01T00', '2024-05', 4)]),
  ).toEqual({
    '3月': 9,
    '5月': 4,
  })
})

test.each([
  ['nothing was delivered', { 'vehicle-accumulated-frequency': 2, 'return-amount': 3 }, [0, 0, 0, 0]],
  [
    'the returned volume is missing',
    {
      'plant-utilization': 0.25,
      'delivery-count': 3,
      'vehicle-accumulated-frequency': 1,
      'supply-interrupted-frequency': 4,
      'cubic-amount': 80,
      'return-amount': undefined,
    },
    [25, 33.3, 133.3, 0],
  ],
])('calculates the rates when %s', (_when, values, rates) =>
  expect([MIXING_LINE_UTILIZATION, ...COMPLAINT_RATES].map(({ calculate }) => calculate(values))).toEqual(rates),
)

test('the shares of a ring never exceed 100 percent', () => {
  const parts = [60, 133.3].map((share) => ({ share, color: 'red' }))
  const arcs = mount(RingChart, { props: { parts } }).findAll('[stroke-dasharray]')
  expect(arcs.map((arc) => arc.attributes('stroke-dasharray'))).toEqual(['60 100', '40 100'])
})

test('groups the stock by mixing line, in the order of the lines, and leaves out unknown lines', () => {
  const record = {
    code: '',
    name: '',
    presentQuantity: 1,
    maxQuantity: 1,
    maxQuantityWarning: 1,
    minQuantityWarning: 0,
  }
  const line = (mixerID: string) => ({ mixerID, code: mixerID, name: `${mixerID}号`, state: '', index: 0 })
  const stock = ['2', '1', '2', 'gone'].map((mixerID) => ({ ...record, mixerID }))
  const blocks = stockBlocks(stock, [line('1'), line('2'), line('3')])
  expect(blocks.map(({ name, records }) => [name, records.length])).toEqual([
    ['共用库存', 0],
    ['1号', 1],
    ['2号', 2],
  ])
})
