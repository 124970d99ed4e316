import { forgetLastTap, READING_TIME_MS } from './accidentalTaps'

let timer: ReturnType<typeof setTimeout> | undefined

/**
 * Ignores taps on all rows (`.kro-rows`) for a moment. Call this when rows have moved by themselves, because the user may
 * have been about to tap one of them. The rest of the screen still works, and so does scrolling.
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

/** A blocked tap must not take the focus from a field. */
function keepFocus(event: Event): void {
  if ((event.target as Element).closest('.kro-rows')) event.preventDefault()
}
