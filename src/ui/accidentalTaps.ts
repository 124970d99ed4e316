import { forgetLastTap, lastTap, READING_TIME_MS, setLastTap, type LastTap, type Target } from './lastTap'

/** After several ignored taps, the next one counts even if a change is still being sent. */
const MIN_REQUIRED_TIME_MS = 300

/** Taps at the same point are rarely further apart, even with gloves. */
const SAME_POINT_PX = 24

const CONTROLS = 'button, a, input, textarea, label, [role=button], [role=menuitem], [role=gridcell]'

let isAccidental = false
let pendingCheck = 0

/**
 * Ignores a further tap at the same point if something else has just appeared there, such as a question, another screen
 * or another button: the tap was meant for what was there before. Taps elsewhere always count, because users who move
 * their finger or mouse have seen what is new. The same applies after a key, for which the hand moves to the keyboard.
 * Keys and screen readers are never ignored.
 */
export function ignoreAccidentalTaps(): void {
  window.addEventListener('pointerdown', onPointerDown, true)
  window.addEventListener('pointermove', onPointerMove, { capture: true, passive: true })
  // The browser cancels a touch when it starts to scroll. It may have moved only a little by then.
  for (const type of ['wheel', 'pointercancel', 'keydown'])
    window.addEventListener(type, forgetLastTap, { capture: true, passive: true })
  // `mousedown` would move the focus.
  for (const type of ['mousedown', 'click']) window.addEventListener(type, stopAccidentalTap, true)
  const changes = { subtree: true, childList: true, characterData: true, attributes: true }
  new MutationObserver(scheduleCheck).observe(document.body, changes)
  // The on-screen keyboard moves the page without changing the document.
  for (const type of ['scroll', 'resize'])
    window.addEventListener(type, scheduleCheck, { capture: true, passive: true })
}

function onPointerDown({ target, clientX: x, clientY: y }: PointerEvent): void {
  isAccidental = false
  // `blockTaps` ignores this tap, so it can't have changed anything.
  if (target instanceof Element && target.closest('.blocks-taps .content')) return forgetLastTap()
  const tapped = getTarget(target)
  if (lastTap && isSamePoint(lastTap, x, y)) {
    updateShown(lastTap, tapped)
    const shownTime = lastTap.pendingChange ? MIN_REQUIRED_TIME_MS : performance.now() - lastTap.shownSince
    isAccidental = !isSameTarget(tapped, lastTap.target) && shownTime < lastTap.requiredTime
  }
  if (!lastTap || !isAccidental) {
    return setLastTap({ x, y, target: tapped, shown: tapped, shownSince: 0, requiredTime: READING_TIME_MS })
  }
  // Users who keep tapping haven't read it yet. Each tap shortens the time, so that one counts after about two seconds.
  lastTap.shownSince = performance.now()
  lastTap.requiredTime *= 0.8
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

/** Notes when something else appears at the point of the last tap, once for all changes of a frame. */
function scheduleCheck(): void {
  if (!lastTap || pendingCheck) return
  pendingCheck = requestAnimationFrame(() => {
    pendingCheck = 0
    if (!lastTap) return
    // The user already sees what is below a closing dialog.
    const elements = document.elementsFromPoint(lastTap.x, lastTap.y)
    const visible = elements.find((element) => !element.closest('[class*="-leave-active"]'))
    updateShown(lastTap, getTarget(visible ?? null))
  })
}

function updateShown(tap: LastTap, target: Target): void {
  if (isSameTarget(target, tap.shown)) return
  tap.shown = target
  tap.shownSince = performance.now()
  tap.requiredTime = READING_TIME_MS
}

function getTarget(element: EventTarget | null): Target {
  const control = element instanceof Element ? element.closest(CONTROLS) : null
  if (!control) return { control, meaning: '' }
  const question = control.closest('[role=dialog]')?.getAttribute('aria-label')
  // A second tap must not undo a choice, or close a menu that has just opened.
  const attributes = ['aria-label', 'aria-pressed', 'aria-expanded', 'aria-checked']
  const state = attributes.map((name) => control.getAttribute(name))
  return { control, meaning: [question, control.textContent, ...state].join() }
}

function isSameTarget(a: Target, b: Target): boolean {
  return a.control === b.control && a.meaning === b.meaning
}

function isSamePoint(tap: LastTap, x: number, y: number): boolean {
  return Math.hypot(x - tap.x, y - tap.y) < SAME_POINT_PX
}
