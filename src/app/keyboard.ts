import { nextTick } from 'vue'
import { closeTopLayer } from '@/ui/layers'
import { lastOf } from '@/util/values'

const FOCUSABLE = 'button:not([disabled]), input:not([disabled]), select, textarea, a[href], [tabindex="0"]'
/** Elements that only the client makes buttons of. */
const CUSTOM_BUTTONS = '[role="button"], [role="radio"]'
const PRESSABLE = `button, a[href], [role="dialog"], ${CUSTOM_BUTTONS}`
const SCROLL_KEYS = /^( |Home|End|Page(Up|Down)|Arrow(Up|Down))$/
/** What needs these keys for itself. */
const KEY_CONSUMERS = 'input, textarea, select, [contenteditable], .leaflet-container'
const ARROW_STEPS: Partial<Record<string, number>> = { ArrowUp: -1, ArrowDown: 1 }
/** Lists that open over a screen; whatever can be pressed there is an entry. */
const OPEN_LISTS = '.kro-list-sheet, [role="menu"]'
/** Where a list begins: at what is chosen in it, or else usual. */
const LIST_START = '[aria-pressed="true"], [data-usual]'
/** Fields of a single line. */
const TEXT_FIELDS = 'input:not([type]), input[type="text"], input[type="number"], textarea[rows="1"]'
/** The blue button of a screen or a dialog. */
const SUBMIT_BUTTONS =
  '.kro-bottom-btn .primary, .van-button--primary, .kro-answers button:last-child, .van-dialog__confirm'

/**
 * Escape closes the topmost layer; Tab stays within an open dialog; Enter and Space press whatever is a button to the
 * user; Enter in a field goes on to the next one. Arrows go through a list. The keys that scroll do so on the whole screen.
 */
export function handleKeyDown(event: KeyboardEvent): void {
  const { key, target } = event
  if (isComposing(event)) return
  // The widget kit must not handle the same key press too: one press closes one layer.
  if (key === 'Escape' && closeTopLayer()) event.stopPropagation()
  if (key === 'Tab') trapFocus(event)
  if (!(target instanceof HTMLElement)) return
  const step = ARROW_STEPS[key]
  if (step && moveInList(target, step)) event.preventDefault()
  else if ((key === 'Enter' || key === ' ') && target.matches(PRESSABLE)) press(event, target)
  else if (SCROLL_KEYS.test(key) && !target.closest(KEY_CONSUMERS)) focusScroller(target)
  if (key === 'Enter' && isTextField(target)) void focusNextField(event, target)
}

/** While a character is being put together, the keys belong to the input method; Safari tells only by the code. */
export function isComposing(event: KeyboardEvent): boolean {
  return event.isComposing || event.keyCode === 229
}

/** In a list, arrows lead on as Tab does, but enter it where it begins. Returns whether there is a list. */
function moveInList(target: HTMLElement, step: number): boolean {
  const around = target.closest<HTMLElement>('[role="dialog"], header')
  if (!around?.querySelector(OPEN_LISTS) || (target.closest(KEY_CONSUMERS) && !isSearchField(target))) return false
  const stops = getFocusable(around)
  const beginning = target.matches('button, a') ? null : around.querySelector<HTMLElement>(LIST_START)
  const next = beginning ?? stops[stops.indexOf(target) + step]
  next?.focus()
  return true
}

/** The browser scrolls around the focus. Where nothing does, the focus goes to what scrolls on the screen. */
function focusScroller(target: HTMLElement): void {
  if (getOpenDialogs().length) return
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
  } else if (target.matches(CUSTOM_BUTTONS)) {
    event.preventDefault()
    target.click()
  }
}

/** Behind the last field, Enter answers a dialog, but only leads to the button that sends a whole screen. */
async function focusNextField(event: KeyboardEvent, field: HTMLInputElement): Promise<void> {
  const around = field.closest('[role="dialog"], #vapp')
  const fields = [...(around?.querySelectorAll<HTMLElement>(TEXT_FIELDS) ?? [])].filter(isTextField)
  const next = fields[fields.indexOf(field) + 1]
  const button = lastOf([...(around?.querySelectorAll<HTMLElement>(SUBMIT_BUTTONS) ?? [])])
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
function isTextField(element: HTMLElement): element is HTMLInputElement {
  if (!element.matches(TEXT_FIELDS)) return false
  const { form, disabled } = element as HTMLInputElement
  return !form && !disabled && !isSearchField(element)
}

function isSearchField(element: HTMLElement): boolean {
  return element.matches('[enterkeyhint="search"]')
}

function trapFocus(event: KeyboardEvent): void {
  const dialog = findDialogOf(event.target) ?? getOpenDialogs().pop()
  if (!dialog) return
  const stops = getFocusable(dialog)
  const at = stops.findIndex((stop) => stop === event.target)
  const end = event.shiftKey ? 0 : stops.length - 1
  if (at >= 0 && at !== end) return
  event.preventDefault()
  stops[event.shiftKey ? stops.length - 1 : 0]?.focus()
}

function getFocusable(element: HTMLElement): HTMLElement[] {
  return [...element.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(({ tabIndex }) => tabIndex >= 0)
}

function findDialogOf(target: EventTarget | null): HTMLElement | undefined {
  return getOpenDialogs().find((dialog) => target instanceof Node && dialog.contains(target))
}

/** The dialog that came last is on top; closed ones may still be in the page, but hidden. */
function getOpenDialogs(): HTMLElement[] {
  const dialogs = [...document.querySelectorAll<HTMLElement>('[role="dialog"]:not([aria-modal="false"])')]
  return dialogs.filter((dialog) => dialog.style.display !== 'none')
}
