/** In ms: longer than the pause within a double tap, shorter than it takes to read what has appeared. */
export const MOMENT = 350

let timer: ReturnType<typeof setTimeout> | undefined

/**
 * Ignores taps for a moment after the screen or a layer over it has changed: a hasty second tap was meant for what was
 * there before.
 */
export function holdTaps(): void {
  const { classList } = document.documentElement
  classList.add('holds-taps')
  clearTimeout(timer)
  timer = setTimeout(() => classList.remove('holds-taps'), MOMENT)
}

/** Nor does such a tap take the focus from what has just appeared. */
document.addEventListener(
  'mousedown',
  (event) => document.documentElement.classList.contains('holds-taps') && event.preventDefault(),
  true,
)
