import dayjs from 'dayjs'
import { expect, it, vi, onTestFinished } from 'vitest'
import { reactive } from 'vue'
import { useTestStore } from '@/testing/testStore'
import { postponeToNextHour, postponeToTomorrow, useOpeningCheck } from './openingTime'

useTestStore()

it.each([
  { now: '2024-05-20T14:20', postpone: postponeToNextHour, from: '2024-05-20 14:00', to: '2024-05-20 15:00' },
  { now: '2024-05-20T23:05', postpone: postponeToNextHour, from: '2024-05-20 23:00', to: '2024-05-21 00:00' },
  { now: '2024-05-20T14:00', postpone: postponeToNextHour, from: '2024-05-20 14:00', to: '2024-05-20 14:00' },
  { now: '2024-05-20T14:20', postpone: postponeToNextHour, from: ' 06:00', to: ' 06:00' },
  { now: '2024-05-20T14:20', postpone: postponeToTomorrow, from: '2024-05-20 上午', to: '2024-05-21 上午' },
  { now: '2024-05-20T14:20', postpone: postponeToTomorrow, from: '2024-05-20 下午', to: '2024-05-20 下午' },
  { now: '2024-05-21T05:00', postpone: postponeToTomorrow, from: '2024-05-20 全天', to: '2024-05-20 全天' },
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
