import dayjs from 'dayjs'
import { afterEach, expect, it, vi } from 'vitest'
import { StatisticsPresets } from './statisticsPresets'

afterEach(() => void vi.useRealTimers())

it('calculates the periods from the current date', () => {
  const { scheduler } = StatisticsPresets
  const spans = () =>
    [
      scheduler.dailyStatisForYesterday(),
      scheduler.hourlyStatisForToday(),
      scheduler.dailyStatisForTenDay(),
      scheduler.hourlyStatisForLastYearToday(),
      scheduler.monthlyStatisForLastYear(),
    ].map(({ filter: { start = 0, end } }) =>
      [start, end].map((seconds) => seconds && dayjs.unix(seconds).format('YYYY-MM-DD HH:mm')),
    )

  vi.useFakeTimers({ now: new Date('2024-12-31T23:59:59+08:00') })
  expect(spans()).toEqual([
    ['2024-12-30 00:00', '2024-12-31 00:00'],
    ['2024-12-31 00:00', undefined],
    ['2024-12-22 00:00', '2025-01-01 00:00'],
    ['2023-12-31 00:00', undefined],
    ['2023-01-01 00:00', undefined],
  ])
  vi.setSystemTime(new Date('2025-01-01T00:00:00+08:00'))
  expect(spans()).toEqual([
    ['2024-12-31 00:00', '2025-01-01 00:00'],
    ['2025-01-01 00:00', undefined],
    ['2024-12-23 00:00', '2025-01-02 00:00'],
    ['2024-01-01 00:00', undefined],
    ['2024-01-01 00:00', undefined],
  ])
})

it('returns a new query on each call', () => {
  const first = StatisticsPresets.customer.monthlyAboutWaybills('project 1')
  Object.assign(first, { limit: -1 })
  expect(StatisticsPresets.customer.monthlyAboutWaybills()).toEqual({
    filter: { obj: 'project', objectID: '', period: 'monthly' },
  })
})
