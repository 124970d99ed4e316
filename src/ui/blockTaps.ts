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
  window.addEventListener('click', ignoreTapOnScroller, true)
  clearTimeout(timer)
  timer = setTimeout(unblockTaps, TAP_BLOCK_MS)
}

function unblockTaps(): void {
  document.documentElement.classList.remove('blocks-taps')
  document.removeEventListener('mousedown', preventFocusChange)
  window.removeEventListener('click', ignoreTapOnScroller, true)
}

function preventFocusChange(event: Event): void {
  event.preventDefault()
}

/**
 * The page can still scroll, so blocked taps reach the element that scrolls. Without this, a quick tap on an entry of a
 * menu that has just opened would count as a tap outside, and close the menu.
 */
function ignoreTapOnScroller(event: Event): void {
  if (event.target instanceof Element && event.target.matches('.content, .scroll-container')) event.stopPropagation()
}
