/** Longer than the interval of a double tap, but shorter than the time that it takes to read a new screen. */
export const TAP_BLOCK_MS = 350

let timer: ReturnType<typeof setTimeout> | undefined

/**
 * Ignores taps for a moment. Called when the screen, a layer above it or the rows of a list change, because a quick
 * second tap was meant for the previous content. This also prevents such a tap from moving the focus.
 */
export function blockTaps(): void {
  document.documentElement.classList.add('blocks-taps')
  document.addEventListener('mousedown', preventFocusChange)
  clearTimeout(timer)
  timer = setTimeout(unblockTaps, TAP_BLOCK_MS)
}

function unblockTaps(): void {
  document.documentElement.classList.remove('blocks-taps')
  document.removeEventListener('mousedown', preventFocusChange)
}

function preventFocusChange(event: Event): void {
  event.preventDefault()
}
