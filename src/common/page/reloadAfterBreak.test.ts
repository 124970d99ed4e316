import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { reloadAfterBreak } from './reloadAfterBreak'

const MINUTE = 60_000

/** Each test runs on another day, because the time of the last break is kept. */
let day = 20
beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 4, day++, 8, 5) }))
afterEach(() => void vi.useRealTimers())

/** Opens a screen at the user's input. `load` stands for its request. */
function openScreen() {
  window.dispatchEvent(new Event('touchend'))
  let loadedAt = Date.now()
  const load = vi.fn(async () => undefined)
  const reload = async () => {
    await load()
    loadedAt = Date.now()
  }
  const screen = mount({ setup: () => reloadAfterBreak(reload, () => loadedAt), render: () => null })
  return { load, reload, leave: () => screen.unmount() }
}

async function setPageVisible(isVisible: boolean): Promise<void> {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(!isVisible)
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.advanceTimersByTimeAsync(0)
}

it.each([
  ['reloads once when the app is visible again after hours', 180, 1],
  ['does not reload after a short call', 3, 0],
])('%s', async (_, minutes, reloads) => {
  const { load, leave } = openScreen()
  await setPageVisible(false)
  await vi.advanceTimersByTimeAsync(minutes * MINUTE)
  expect(load).not.toHaveBeenCalled()
  await setPageVisible(true)
  window.dispatchEvent(new Event('touchend'))
  await vi.advanceTimersByTimeAsync(3 * MINUTE)
  expect(load).toHaveBeenCalledTimes(reloads)
  leave()
})

it('reloads at the first input in a window that was visible, unless polling has just loaded the data', async () => {
  const { load, reload, leave } = openScreen()
  await vi.advanceTimersByTimeAsync(180 * MINUTE)
  expect(load).not.toHaveBeenCalled()
  window.dispatchEvent(new Event('mousemove'))
  await vi.advanceTimersByTimeAsync(0)
  expect(load).toHaveBeenCalledTimes(1)

  await vi.advanceTimersByTimeAsync(180 * MINUTE)
  await reload()
  window.dispatchEvent(new Event('mousemove'))
  await vi.advanceTimersByTimeAsync(2 * MINUTE)
  expect(load).toHaveBeenCalledTimes(2)
  leave()
})

it('tries again until it succeeds', async () => {
  const { load, leave } = openScreen()
  load.mockRejectedValueOnce(new Error('lost')).mockRejectedValueOnce(new Error('lost'))
  await vi.advanceTimersByTimeAsync(180 * MINUTE)
  window.dispatchEvent(new Event('keydown'))
  await vi.advanceTimersByTimeAsync(10 * MINUTE)
  expect(load).toHaveBeenCalledTimes(3)
  leave()
})
