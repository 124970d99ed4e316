import { nextTick } from 'vue'
import { closeTopLayer } from '@/ui/layers'
import { lastOf } from '@/util/values'

const STOPS = 'button:not([disabled]), input:not([disabled]), select, textarea, a[href], [tabindex="0"]'
/** Elements that only the client makes buttons of. */
const LIKE_BUTTONS = '[role="button"], [role="radio"]'
const PRESSED = `button, a[href], [role="dialog"], ${LIKE_BUTTONS}`
const SCROLLS = /^( |Home|End|Page(Up|Down)|Arrow(Up|Down))$/
/** What needs these keys for itself. */
const HAS_KEYS = 'input, textarea, select, [contenteditable], .leaflet-container'
/** Fields of a single line. */
const TYPED = 'input:not([type]), input[type="text"], input[type="number"], textarea[rows="1"]'
/** The blue button of a screen or a dialog. */
const SENDS = '.kro-bottom-btn .primary, .van-button--primary, .kro-answers button:last-child, .van-dialog__confirm'

/**
 * Escape closes the topmost layer; Tab stays within an open dialog; Enter and Space press whatever is a button to the
 * user; Enter in a field goes on to the next one. The keys that scroll do so on the whole screen.
 */
export function followKeys(event: KeyboardEvent): void {
  const { key, target } = event
  // While a character is being put together, the keys belong to the input method; Safari tells only by the code.
  if (event.isComposing || event.keyCode === 229) return
  // The widget kit must not handle the same key press too: one press closes one layer.
  if (key === 'Escape' && closeTopLayer()) event.stopPropagation()
  if (key === 'Tab') keepInside(event)
  if (!(target instanceof HTMLElement)) return
  if ((key === 'Enter' || key === ' ') && target.matches(PRESSED)) press(event, target)
  else if (SCROLLS.test(key) && !target.closest(HAS_KEYS)) focusScroller(target)
  if (key === 'Enter' && isTyped(target)) void goOn(event, target)
}

/** The browser scrolls around the focus. Where nothing does, the focus goes to what scrolls on the screen. */
function focusScroller(target: HTMLElement): void {
  if (openDialogs().length) return
  for (let around: HTMLElement | null = target; around; around = around.parentElement) if (scrolls(around)) return
  const scroller = [...document.querySelectorAll<HTMLElement>('.content, .content :not(textarea)')].find(scrolls)
  if (!scroller) return
  scroller.tabIndex = -1
  scroller.focus({ preventScroll: true })
}

function scrolls(element: HTMLElement): boolean {
  return element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY)
}

function press(event: KeyboardEvent, target: HTMLElement): void {
  // What ignores hasty taps ignores hasty keys, and one that is held down presses once.
  if (event.repeat || getComputedStyle(target).pointerEvents === 'none') {
    event.preventDefault()
    event.stopPropagation()
  } else if (target.matches(LIKE_BUTTONS)) {
    event.preventDefault()
    target.click()
  }
}

/** Behind the last field, Enter answers a dialog, but only leads to the button that sends a whole screen. */
async function goOn(event: KeyboardEvent, field: HTMLInputElement): Promise<void> {
  const around = field.closest('[role="dialog"], #vapp')
  const fields = [...(around?.querySelectorAll<HTMLElement>(TYPED) ?? [])].filter(isTyped)
  const next = fields[fields.indexOf(field) + 1]
  const button = lastOf([...(around?.querySelectorAll<HTMLElement>(SENDS) ?? [])])
  if (!next && !button) return
  event.preventDefault()
  if (next) {
    next.focus()
    // What was typed may change the next field, which loses its selection then.
    await nextTick()
    next.select()
  } else {
    button?.focus()
    if (around?.matches('[role="dialog"]')) button?.click()
  }
}

/** Searches, and forms that send themselves, use Enter in their own way. */
function isTyped(element: HTMLElement): element is HTMLInputElement {
  if (!element.matches(TYPED)) return false
  const { form, disabled, enterKeyHint } = element as HTMLInputElement
  return !form && !disabled && enterKeyHint !== 'search'
}

function keepInside(event: KeyboardEvent): void {
  const dialog = dialogAround(event.target) ?? openDialogs().pop()
  if (!dialog) return
  const stops = [...dialog.querySelectorAll<HTMLElement>(STOPS)].filter(({ tabIndex }) => tabIndex >= 0)
  const at = stops.findIndex((stop) => stop === event.target)
  const end = event.shiftKey ? 0 : stops.length - 1
  if (at >= 0 && at !== end) return
  event.preventDefault()
  stops[event.shiftKey ? stops.length - 1 : 0]?.focus()
}

function dialogAround(target: EventTarget | null): HTMLElement | undefined {
  return openDialogs().find((dialog) => target instanceof Node && dialog.contains(target))
}

/** The dialog that came last is on top; closed ones may still be in the page, but hidden. */
function openDialogs(): HTMLElement[] {
  const dialogs = [...document.querySelectorAll<HTMLElement>('[role="dialog"]:not([aria-modal="false"])')]
  return dialogs.filter((dialog) => dialog.style.display !== 'none')
}
