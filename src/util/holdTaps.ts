/** Longer than the pause within a double tap, shorter than it takes to read what has come. */
export const MOMENT = 350

let timer: ReturnType<typeof setTimeout> | undefined

/**
 * After another screen has come, or something over it has opened or closed: for a moment no tap counts. A hasty
 * second one was meant for what stood there before.
 */
export function holdTaps(): void {
  const { classList } = document.documentElement
  classList.add('holds-taps')
  clearTimeout(timer)
  timer = setTimeout(() => classList.remove('holds-taps'), MOMENT)
}
