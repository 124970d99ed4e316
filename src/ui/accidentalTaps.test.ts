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
  document.body.innerHTML = '<main class="content"><div class="scroll-container"><button>A</button></div></main>'
  ignoreAccidentalTaps()
  blockTaps()
  // The scrolling element receives the blocked taps.
  tap('.scroll-container')
  vi.advanceTimersByTime(1000)
  expect(tap('button')).toBe(true)
})
