import dayjs from 'dayjs'
import { expect, it, vi, onTestFinished } from 'vitest'
import { reactive } from 'vue'
import { useShell } from '@/testing/shell'
import { toNextHour, toTomorrow, useOpeningCheck } from './openingTime'

useShell()

it.each([
  { now: '2024-05-20T14:20', postpone: toNextHour, from: '2024-05-20 14:00', to: '2024-05-20 15:00' },
  { now: '2024-05-20T23:05', postpone: toNextHour, from: '2024-05-20 23:00', to: '2024-05-21 00:00' },
  { now: '2024-05-20T14:00', postpone: toNextHour, from: '2024-05-20 14:00', to: '2024-05-20 14:00' },
  { now: '2024-05-20T14:20', postpone: toNextHour, from: ' 06:00', to: ' 06:00' },
  { now: '2024-05-20T14:20', postpone: toTomorrow, from: '2024-05-20 上午', to: '2024-05-21 上午' },
  { now: '2024-05-20T14:20', postpone: toTomorrow, from: '2024-05-20 下午', to: '2024-05-20 下午' },
  { now: '2024-05-21T05:00', postpone: toTomorrow, from: '2024-05-20 全天', to: '2024-05-20 全天' },
])('at $now, the opening time $from becomes $to', ({ now, postpone, from, to }) => {
  vi.useFakeTimers({ now: dayjs(now).toDate() })
  onTestFinished(() => void vi.useRealTimers())
  const [bookDate = '', bookTime = ''] = from.split(' ')
  const values = reactive({ bookDate, bookTime, remark: '' })
  const { check, remark } = useOpeningCheck(values, postpone, '已调整')

  expect(check()).toBe(from === to)
  expect(`${values.bookDate} ${values.bookTime}`).toBe(to)
  expect(remark.value).toBe(from === to ? '' : '已调整')
  expect(check()).toBe(true)
  expect(remark.value).toBe('')
})
