/** Longer than the interval of a double tap, but shorter than the time that it takes to read a new screen. */
export const TAP_BLOCK_MS = 350

let timer: ReturnType<typeof setTimeout> | undefined

/**
 * Ignores taps for a moment, so that a quick second tap has no effect. For example, when the screen, a layer above it or
 * the rows of a list change, that tap was meant for the previous content. It can't move the focus either.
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
