import { expect, it, onTestFinished, vi } from 'vitest'
import { ignoreAccidentalTaps } from './accidentalTaps'
import { blockTaps } from './blockTaps'

/** Taps an element, always at the same point. Returns whether the tap counts. */
function tap(selector: string): boolean {
  const element = document.querySelector(selector)
  element?.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }))
  return element?.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1 })) ?? false
}

it('a tap on a row counts if the previous one was ignored because the rows had just moved', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  document.body.innerHTML = '<div class="kro-rows"><button>A</button></div>'
  ignoreAccidentalTaps()
  blockTaps()
  // The element that contains the rows receives the blocked taps.
  tap('.kro-rows')
  vi.advanceTimersByTime(1000)
  expect(tap('button')).toBe(true)
})
