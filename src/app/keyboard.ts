import { nextTick } from 'vue'
import { closeTopLayer } from '@/ui/layers'
import { lastOf } from '@/util/values'
import { selectText } from './selectOnTap'

const FOCUSABLE = 'button:not([disabled]), input:not([disabled]), select, textarea, a[href], [tabindex="0"]'
/** Elements that are buttons only by their role. The browser does not press them with a key. */
const CUSTOM_BUTTONS = '[role="button"], [role="radio"]'
/** Elements that react to Enter or Space. Enter also confirms a dialog of Vant that has the focus itself. */
const PRESSABLE = `button, a[href], [role="dialog"], ${CUSTOM_BUTTONS}`
const SCROLL_KEYS = /^( |Home|End|Page(Up|Down)|Arrow(Up|Down))$/
/** Elements that handle these keys themselves. */
const KEY_CONSUMERS = 'input, textarea, select, [contenteditable], .leaflet-container'
const ARROW_STEPS: Partial<Record<string, number>> = { ArrowUp: -1, ArrowDown: 1 }
/** Lists that open above a screen. Arrow keys move through all focusable elements of their dialog or tool bar. */
const OPEN_LISTS = '.kro-list-sheet, [role="menu"]'
/** The entry at which arrow keys start: the selected one, or the one at which the list opens. */
const LIST_START = '[aria-pressed="true"], [data-start]'
/** Single-line fields. */
const TEXT_FIELDS = 'input:not([type]), input[type="text"], textarea[rows="1"]'
/** The main button of a screen or a dialog. */
const SUBMIT_BUTTONS =
  '.kro-bottom-btn .primary, .van-button--primary, .kro-dialog-buttons button:last-child, .van-dialog__confirm'

/**
 * Handles the keyboard on all screens:
 * - Escape closes the topmost layer.
 * - Tab selects the text of the next field, and stays within an open dialog.
 * - Enter and Space press all elements that act as buttons.
 * - Enter in a field moves to the next field.
 * - Arrow keys move through an open list.
 * - Keys that scroll, such as Page Down, also scroll the screen while the focus is in a bar.
 */
export function handleKeyDown(event: KeyboardEvent): void {
  const { key, target } = event
  if (isComposing(event)) return
  // The widget library must not handle the same key press, too: one press closes one layer.
  if (key === 'Escape' && closeTopLayer()) event.stopPropagation()
  if (key === 'Tab') {
    selectTextOnFocus()
    trapFocus(event)
  }
  if (!(target instanceof HTMLElement)) return
  const step = ARROW_STEPS[key]
  if (step && moveInList(target, step)) event.preventDefault()
  else if ((key === 'Enter' || key === ' ') && target.matches(PRESSABLE)) press(event, target)
  else if (SCROLL_KEYS.test(key) && !target.closest(KEY_CONSUMERS)) focusScroller(target)
  if (key === 'Enter' && isTextField(target)) void focusNextField(event, target)
}

/** Whether an input method is composing a character, and needs the keys itself. Safari only reports key code 229. */
export function isComposing(event: KeyboardEvent): boolean {
  return event.isComposing || event.keyCode === 229
}

/**
 * Moves the focus to the next or previous entry of an open list. If no entry has the focus, starts at the selected one.
 * Returns false if no list is open, or if the element with the focus needs the arrow keys itself.
 */
function moveInList(target: HTMLElement, step: number): boolean {
  const container = target.closest<HTMLElement>('[role="dialog"], header')
  if (!container?.querySelector(OPEN_LISTS) || (target.closest(KEY_CONSUMERS) && !isSearchField(target))) return false
  const focusable = getFocusable(container)
  const start = target.matches('button, a') ? null : container.querySelector<HTMLElement>(LIST_START)
  const next = start ?? focusable[focusable.indexOf(target) + step]
  next?.focus()
  return true
}

/** Moves the focus to the element that scrolls, because browsers only scroll elements that contain the focus. */
function focusScroller(target: HTMLElement): void {
  if (getOpenDialogs().length) return
  for (let element: HTMLElement | null = target; element; element = element.parentElement) if (scrolls(element)) return
  const scroller = [...document.querySelectorAll<HTMLElement>('.content, .content :not(textarea)')].find(scrolls)
  if (!scroller) return
  scroller.tabIndex = -1
  scroller.focus({ preventScroll: true })
}

function scrolls(element: HTMLElement): boolean {
  return element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY)
}

function press(event: KeyboardEvent, target: HTMLElement): void {
  // Ignore key repeat, and buttons that `pointer-events: none` disables.
  if (event.repeat || getComputedStyle(target).pointerEvents === 'none') {
    event.preventDefault()
    event.stopPropagation()
  } else if (target.matches(CUSTOM_BUTTONS)) {
    event.preventDefault()
    target.click()
  }
}

/**
 * Moves the focus to the next field. After the last one, presses the main button of the dialog, or moves the focus to
 * the main button of the screen.
 */
async function focusNextField(event: KeyboardEvent, field: HTMLInputElement): Promise<void> {
  const container = field.closest('[role="dialog"], #vapp')
  const fields = [...(container?.querySelectorAll<HTMLElement>(TEXT_FIELDS) ?? [])].filter(isTextField)
  const next = fields[fields.indexOf(field) + 1]
  const button = lastOf([...(container?.querySelectorAll<HTMLElement>(SUBMIT_BUTTONS) ?? [])])
  if (!next && !button) return
  event.preventDefault()
  if (next) {
    next.focus()
    // Leaving the field may change the value of the next one, which would then lose its selection.
    await nextTick()
    selectText(next)
  } else {
    button?.focus()
    if (container?.matches('[role="dialog"]')) button?.click()
  }
}

/**
 * Selects the text of the field to which the Tab key moves. Browsers do so only for an `<input>`, but many single-line
 * fields are a `<textarea>`, so that they can grow.
 */
function selectTextOnFocus(): void {
  const onFocus = ({ target }: Event) => {
    if (target instanceof HTMLElement && isTextField(target)) selectText(target)
  }
  document.addEventListener('focusin', onFocus, { once: true })
  // The browser moves the focus before the user releases the key. If the focus has left the page, the page misses the
  // release, but not the next tap.
  for (const event of ['keyup', 'pointerdown'])
    document.addEventListener(event, () => document.removeEventListener('focusin', onFocus), { once: true })
}

/** Whether Enter moves on from this field. Search fields and `<form>` elements handle Enter themselves. */
function isTextField(element: HTMLElement): element is HTMLInputElement {
  if (!element.matches(TEXT_FIELDS)) return false
  const { form, disabled } = element as HTMLInputElement
  return !form && !disabled && !isSearchField(element)
}

function isSearchField(element: HTMLElement): boolean {
  return element.matches('[enterkeyhint="search"]')
}

function trapFocus(event: KeyboardEvent): void {
  const { shiftKey, target } = event
  const dialog = findDialogOf(target) ?? getOpenDialogs().pop()
  if (!dialog) return
  const focusable = getFocusable(dialog)
  const [first, last] = [focusable[0], lastOf(focusable)]
  const end = shiftKey ? first : last
  const ahead = shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING
  // Compares positions, because the focus may be on an element outside the tab order, such as + beside a number.
  if (end && target instanceof Node && dialog.contains(target) && target.compareDocumentPosition(end) & ahead) return
  event.preventDefault()
  const start = shiftKey ? last : first
  start?.focus()
}

function getFocusable(element: HTMLElement): HTMLElement[] {
  return [...element.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(({ tabIndex }) => tabIndex >= 0)
}

function findDialogOf(target: EventTarget | null): HTMLElement | undefined {
  return getOpenDialogs().find((dialog) => target instanceof Node && dialog.contains(target))
}

/** Returns the open dialogs, the topmost last. Closed dialogs may still be in the page, but are hidden. */
function getOpenDialogs(): HTMLElement[] {
  const dialogs = [...document.querySelectorAll<HTMLElement>('[role="dialog"]:not([aria-modal="false"])')]
  return dialogs.filter((dialog) => dialog.style.display !== 'none')
}
