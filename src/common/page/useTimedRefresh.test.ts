import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useTimedRefresh } from './useTimedRefresh'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function screenWith(refresh: () => Promise<unknown>, isNeeded?: () => boolean) {
  const component = defineComponent({
    setup: () => ({ refreshNow: useTimedRefresh(refresh, 10_000, isNeeded) }),
    render: () => null,
  })
  return mount(component)
}

function setPageVisible(visible: boolean): void {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(!visible)
  document.dispatchEvent(new Event('visibilitychange'))
}

it('waits for a slow refresh, continues after a failed one, and stops when the user leaves the screen', async () => {
  const refresh = vi.fn(() => new Promise<void>((_, reject) => setTimeout(() => reject(new Error('lost')), 15_000)))
  const screen = screenWith(refresh)

  await vi.advanceTimersByTimeAsync(24_000)
  void screen.vm.refreshNow()
  expect(refresh).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(11_000)
  expect(refresh).toHaveBeenCalledTimes(2)

  screen.unmount()
  await vi.advanceTimersByTimeAsync(60_000)
  void screen.vm.refreshNow({ force: true })
  expect(refresh).toHaveBeenCalledTimes(2)
})

it('pauses while the page is hidden or no refresh is needed', async () => {
  let isNeeded = true
  const refresh = vi.fn(async () => undefined)
  screenWith(refresh, () => isNeeded)

  setPageVisible(false)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(refresh).not.toHaveBeenCalled()
  setPageVisible(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(refresh).toHaveBeenCalledTimes(1)

  isNeeded = false
  await vi.advanceTimersByTimeAsync(30_000)
  expect(refresh).toHaveBeenCalledTimes(1)
  isNeeded = true
  await vi.advanceTimersByTimeAsync(10_000)
  expect(refresh).toHaveBeenCalledTimes(2)
})

it('refreshes again at once if the page was hidden during a refresh, whose data may be old', async () => {
  const refresh = vi.fn(() => new Promise<void>((done) => setTimeout(done, 1000)))
  const screen = screenWith(refresh)
  void screen.vm.refreshNow()
  setPageVisible(false)
  setPageVisible(true)
  await vi.advanceTimersByTimeAsync(1500)
  expect(refresh).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(9000)
  expect(refresh).toHaveBeenCalledTimes(2)
})

it('continues after the clock was set back', async () => {
  const refresh = vi.fn(async () => undefined)
  screenWith(refresh)
  vi.setSystemTime(Date.now() - 3 * 3_600_000)
  setPageVisible(false)
  setPageVisible(true)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(refresh).toHaveBeenCalled()
})

it('refreshes again after a change that happened during a refresh', async () => {
  const refresh = vi.fn(() => new Promise<void>((done) => setTimeout(done, 1000)))
  const { vm } = screenWith(refresh)
  void vm.refreshNow()
  void vm.refreshNow({ force: true })
  void vm.refreshNow({ force: true })
  expect(refresh).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(2500)
  expect(refresh).toHaveBeenCalledTimes(2)
})
