import { expect, it } from 'vitest'
import { useTestStore } from '@/testing/testStore'
import { getBookTimeFromDateBaseParam, getDateFromBookTimeBaseParam } from './bookingPeriods'

useTestStore()

it.each([
  ['上午', '2026-05-31T06:00:00+08:00', '2026-05-31T12:00:00+08:00'],
  ['晚上', '2026-05-31T18:00:00+08:00', '2026-06-01T06:00:00+08:00'],
  ['全天', '2026-05-31T06:00:00+08:00', '2026-06-01T06:00:00+08:00'],
])('converts the period %s into times and back', (period, start, end) => {
  expect(getDateFromBookTimeBaseParam('2026-05-31', period)).toEqual([start, end])
  expect(getBookTimeFromDateBaseParam(start, end)).toEqual({ bookDate: '2026-05-31', bookTime: period })
})

it.each([
  ['07:30', '2026-05-31T13:00', '全天'],
  ['20:00', '2026-06-01T07:00', '晚上'],
  ['05:00', '2026-05-31T07:00', ''],
])('assigns a booking from %s to %s to the period "%s"', (start, end, bookTime) => {
  expect(getBookTimeFromDateBaseParam(`2026-05-31T${start}`, end)).toEqual({ bookDate: '2026-05-31', bookTime })
})
