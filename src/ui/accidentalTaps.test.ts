import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { DOUBLE_TAP_MS, ignoreAccidentalTaps, ignoreTapsAtSamePoint } from './accidentalTaps'
import { blockTaps } from './blockTaps'

beforeAll(() => {
  // The test environment has no layout.
  document.elementsFromPoint = () => [...document.querySelectorAll('button')]
  ignoreAccidentalTaps()
})
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Taps an element, always at the same point. The app handles the tap after `delay`. Returns whether the tap counts. */
function tap(selector: string, delay = 0): boolean {
  const element = document.querySelector(selector)
  const touch = new MouseEvent('pointerdown', { bubbles: true })
  // Without this, the event has the real time.
  Object.defineProperty(touch, 'timeStamp', { value: performance.now() })
  vi.advanceTimersByTime(delay)
  element?.dispatchEvent(touch)
  return element?.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1 })) ?? false
}

it('a double tap counts once, even if a busy phone handles the second tap late', () => {
  document.body.innerHTML = '<button>下一步</button>'
  tap('button')
  ignoreTapsAtSamePoint(DOUBLE_TAP_MS)
  vi.advanceTimersByTime(250)
  expect(tap('button', 500)).toBe(false)
  vi.advanceTimersByTime(400)
  expect(tap('button')).toBe(true)
})

it('a tap on a row counts if the previous one was ignored because the rows had just moved', () => {
  document.body.innerHTML = '<div class="kro-rows"><button>A</button></div>'
  blockTaps()
  // The element that contains the rows receives the blocked taps.
  tap('.kro-rows')
  vi.advanceTimersByTime(1000)
  expect(tap('button')).toBe(true)
})
