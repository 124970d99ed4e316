import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { useReportLimit } from './useReportLimit'

const START = new Date('2024-05-01T08:00:00+08:00').getTime()

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers({ now: START })
})
afterEach(() => void vi.useRealTimers())

function setSecondsSinceStart(seconds: number): void {
  vi.setSystemTime(START + seconds * 1000)
}

const rule = { minutes: 20, times: 2, noRepeat: true }

it('allows two different reports within twenty minutes of the first', () => {
  const { canSend, countReport } = useReportLimit('lastReportForWaybill', rule)
  const refusal = (text: string) => (canSend('w1', text) ? '' : useAppStore().snackbar.text)

  expect(refusal('轮胎炸了')).toBe('')
  countReport('w1', '轮胎炸了')
  setSecondsSinceStart(600)
  expect(refusal('轮胎炸了')).toBe('与上一条回报内容重复')
  expect(refusal('交通事故')).toBe('')
  countReport('w1', '交通事故')

  for (const [seconds, left] of [
    [600, '10分钟'],
    [1139, '1分钟'],
    [1140, '60秒'],
    [1199, '1秒'],
  ] as const) {
    setSecondsSinceStart(seconds)
    expect(refusal('车开不了')).toBe(`20分钟内只能回报2次(还剩${left})`)
  }
  expect(canSend('w2', '交通事故')).toBe(true)

  setSecondsSinceStart(1200)
  expect(refusal('交通事故')).toBe('')
  countReport('w1', '交通事故')
  setSecondsSinceStart(1300)
  expect(refusal('车开不了')).toBe('')
})

it('ignores a report with a future time, which a wrong clock has caused', () => {
  const { canSend, countReport } = useReportLimit('lastReportForCar', { minutes: 10, times: 1 })
  countReport('c1')
  setSecondsSinceStart(-3 * 3600)
  expect(canSend('c1')).toBe(true)
  countReport('c1')
  expect(canSend('c1')).toBe(false)
})

it('no longer counts a report after it was withdrawn', () => {
  const { canSend, countReport } = useReportLimit('lastAlterForOrder', { minutes: 10, times: 1 })
  countReport('o1')
  expect(canSend('o1')).toBe(false)
  useAppStore().removeLastReport({ value: { msgType: 'confirm_order_change', taskID: 'o1' } })
  expect(canSend('o1')).toBe(true)
})

it('keeps the count after a restart, and ignores invalid stored data', () => {
  useReportLimit('lastReportForCar', { minutes: 10, times: 1 }).countReport('c1')

  setActivePinia(createPinia())
  expect(useReportLimit('lastReportForCar', { minutes: 10, times: 1 }).canSend('c1')).toBe(false)

  localStorage.setItem('lastReportForCar', '[{}, null]')
  setActivePinia(createPinia())
  expect(useReportLimit('lastReportForCar', { minutes: 10, times: 1 }).canSend('c1')).toBe(true)
})
