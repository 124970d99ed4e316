import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { reloadAfterBreak } from './reloadAfterBreak'

const MINUTE = 60_000

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 4, 20, 8, 5) }))
afterEach(() => void vi.useRealTimers())

/** Opens a screen at the user's input. `load` stands for its request. */
function openScreen(loadedAt = Date.now()) {
  moveMouse()
  const load = vi.fn(async () => undefined)
  const reload = async () => {
    await load()
    loadedAt = Date.now()
  }
  const screen = mount({ setup: () => reloadAfterBreak(reload, () => loadedAt), render: () => null })
  return { load, reload, leave: () => screen.unmount() }
}

function moveMouse(): void {
  window.dispatchEvent(new Event('mousemove'))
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
  moveMouse()
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(load).toHaveBeenCalledTimes(reloads)
  leave()
})

it('reloads every few minutes in a visible window, but not at the first input, nor after polling', async () => {
  const { load, reload, leave } = openScreen()
  await vi.advanceTimersByTimeAsync(60 * MINUTE)
  const reloads = load.mock.calls.length
  expect(reloads).toBeGreaterThanOrEqual(10)
  expect(reloads).toBeLessThanOrEqual(12)
  moveMouse()
  await vi.advanceTimersByTimeAsync(1000)
  expect(load).toHaveBeenCalledTimes(reloads)

  for (let minute = 0; minute < 20; minute += 1) {
    await reload()
    await vi.advanceTimersByTimeAsync(MINUTE)
  }
  expect(load).toHaveBeenCalledTimes(reloads + 20)
  leave()
})

it('waits until the mouse rests, but not longer than ten minutes', async () => {
  const { load, leave } = openScreen()
  const moveFor = async (minutes: number) => {
    for (let second = 0; second < minutes * 60; second += 5) {
      moveMouse()
      await vi.advanceTimersByTimeAsync(5000)
    }
  }
  await moveFor(8)
  expect(load).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(load).toHaveBeenCalledTimes(1)
  await moveFor(11)
  expect(load).toHaveBeenCalledTimes(2)
  leave()
})

it('reloads old data when the screen opens, and tries again every minute until it succeeds', async () => {
  const { load, leave } = openScreen(Date.now() - 6 * MINUTE)
  expect(load).toHaveBeenCalledTimes(1)
  leave()
  const screen = openScreen()
  screen.load.mockRejectedValueOnce(new Error('lost')).mockRejectedValueOnce(new Error('lost'))
  await vi.advanceTimersByTimeAsync(9 * MINUTE)
  expect(screen.load).toHaveBeenCalledTimes(3)
  screen.leave()
})
