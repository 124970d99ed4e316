/** The shortest time in which people notice something new under their finger, read it and tap it. */
export const READING_TIME_MS = 800

/** Taps on the same button that are closer together are a double tap, and count once. */
export const DOUBLE_TAP_MS = 400

/** Taps at the same point are rarely further apart, even with gloves. */
const SAME_POINT_PX = 24

const CONTROLS =
  'button, a, input, textarea, label, [role=button], [role=menuitem], [role=gridcell], [role=dialog], [role=alert]'

interface LastTap {
  x: number
  y: number
  /** When the finger touched the screen, by the clock of the browser's events. */
  timeStamp: number
  /** The control that is at this point now, and its state. */
  control: Element | null
  state: string
  /** Whether another control has appeared there since the tap. Those beside it are then new, too. */
  isReplaced?: boolean
  /** Since when it is there, and how long it must stay there before a tap on it counts. */
  shownSince: number
  requiredTime: number
}

let lastTap: LastTap | undefined
let isAccidental = false

/**
 * Ignores a further tap at the same point if it hits a control that has just appeared there, such as the button of a
 * question or of the next screen: the tap was meant for the previous one. If a button gets another function, give it
 * another `key`, so that it counts as another control.
 *
 * Taps elsewhere always count, because users who move their finger or mouse have seen what is new. The same applies after
 * a key, for which the hand moves to the keyboard. Keys and screen readers are never ignored.
 */
export function ignoreAccidentalTaps(): void {
  window.addEventListener('pointerdown', onPointerDown, true)
  window.addEventListener('pointermove', onPointerMove, { capture: true, passive: true })
  // The browser cancels a touch when it starts to scroll. It may have moved only a little by then.
  for (const type of ['wheel', 'pointercancel', 'keydown'])
    window.addEventListener(type, forgetLastTap, { capture: true, passive: true })
  // `mousedown` would move the focus.
  for (const type of ['mousedown', 'click']) window.addEventListener(type, stopAccidentalTap, true)
  new MutationObserver(updateShown).observe(document.body, { subtree: true, childList: true, attributes: true })
  // The on-screen keyboard moves the page without changing the document.
  for (const type of ['scroll', 'resize']) window.addEventListener(type, updateShown, { capture: true, passive: true })
}

/** Call this when the next tap is meant for what is on the screen by then, for example after the phone's back button. */
export function forgetLastTap(): void {
  lastTap = undefined
}

/**
 * Ignores further taps at the same point for some time, by default until the user has been able to read what is new. Call
 * this if the last tap has opened a file dialog, or if it had no effect because a record has changed. Otherwise, a second
 * tap on the same button would accept changes that the user has not seen.
 */
export function ignoreTapsAtSamePoint(requiredTime = READING_TIME_MS): void {
  if (lastTap) Object.assign(lastTap, { shownSince: performance.now(), requiredTime })
}

function onPointerDown({ target, clientX: x, clientY: y, timeStamp }: PointerEvent): void {
  updateShown()
  const control = getControl(target)
  const now = performance.now()
  // A busy phone handles a tap late, so the time between the two touches counts, too. Don't compare `timeStamp` with
  // `performance.now()`: some versions of iOS use different clocks after the app was in the background.
  isAccidental =
    lastTap !== undefined &&
    isSamePoint(lastTap, x, y) &&
    (lastTap.isReplaced || control === lastTap.control) &&
    Math.min(now - lastTap.shownSince, timeStamp - lastTap.timeStamp) < lastTap.requiredTime
  // Users who keep tapping haven't read it yet. Each tap shortens the time, so that one counts after about two seconds.
  if (lastTap && isAccidental)
    Object.assign(lastTap, { timeStamp, shownSince: now, requiredTime: lastTap.requiredTime * 0.8 })
  else lastTap = { x, y, timeStamp, control, state: getState(control), shownSince: now, requiredTime: 0 }
}

function onPointerMove({ clientX, clientY }: PointerEvent): void {
  if (lastTap && !isSamePoint(lastTap, clientX, clientY)) forgetLastTap()
}

function stopAccidentalTap(event: Event): void {
  // Clicks by keys and screen readers have no detail.
  if (!isAccidental || !(event as MouseEvent).detail) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** Notes when another control appears at the point of the last tap. */
function updateShown(): void {
  if (!lastTap) return
  // The user already sees what is below a closing dialog.
  const elements = document.elementsFromPoint(lastTap.x, lastTap.y)
  const control = getControl(elements.find((element) => !element.closest('[class*="-leave-active"]')))
  const state = getState(control)
  if (control === lastTap.control && state === lastTap.state) return
  Object.assign(lastTap, { control, state, isReplaced: lastTap.isReplaced || control !== lastTap.control })
  ignoreTapsAtSamePoint()
}

function getControl(element?: EventTarget | null): Element | null {
  if (!(element instanceof Element)) return null
  // The values of a wheel move below the finger.
  return element.closest('.van-picker-column') ?? element.closest(CONTROLS)
}

/** A second tap must not undo a choice, or close a menu that has just opened. */
function getState(control: Element | null): string {
  return ['aria-pressed', 'aria-expanded', 'aria-checked'].map((name) => control?.getAttribute(name)).join()
}

function isSamePoint(tap: LastTap, x: number, y: number): boolean {
  return Math.hypot(x - tap.x, y - tap.y) < SAME_POINT_PX
}
