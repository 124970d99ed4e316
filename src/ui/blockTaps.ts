import { forgetLastTap, READING_TIME_MS } from './accidentalTaps'

let timer: ReturnType<typeof setTimeout> | undefined

/**
 * Ignores taps on the screen for a moment. Call this when rows have moved by themselves, because the user may have been
 * about to tap one of them. The bars, and dialogs above the screen, still work, and so does scrolling.
 */
export function blockTaps(): void {
  document.documentElement.classList.add('blocks-taps')
  document.addEventListener('mousedown', keepFocus)
  clearTimeout(timer)
  timer = setTimeout(unblockTaps, READING_TIME_MS)
}

function unblockTaps(): void {
  document.documentElement.classList.remove('blocks-taps')
  document.removeEventListener('mousedown', keepFocus)
  forgetLastTap()
}

/** The scrolling element receives the blocked taps, and would take the focus from a field. */
function keepFocus(event: Event): void {
  if ((event.target as Element).closest('.content')) event.preventDefault()
}
