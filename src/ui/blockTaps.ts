/** In ms: longer than the pause within a double tap, shorter than it takes to read what has appeared. */
export const TAP_BLOCK_MS = 350

let timer: ReturnType<typeof setTimeout> | undefined

/**
 * Ignores taps for a moment after the screen or a layer over it has changed: a hasty second tap was meant for what was
 * there before. Nor does it take the focus from what has just appeared.
 */
export function blockTaps(): void {
  document.documentElement.classList.add('holds-taps')
  document.addEventListener('mousedown', preventFocusChange)
  clearTimeout(timer)
  timer = setTimeout(release, TAP_BLOCK_MS)
}

function release(): void {
  document.documentElement.classList.remove('holds-taps')
  document.removeEventListener('mousedown', preventFocusChange)
}

function preventFocusChange(event: Event): void {
  event.preventDefault()
}
