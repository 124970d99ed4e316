const SEARCH_FIELD = '[enterkeyhint="search"]'

/**
 * Fields whose text users replace more often than they edit it: numbers, passwords, search terms, and texts that the
 * form itself has suggested (`data-suggested`). Phone numbers and codes are numeric, too, but have the attribute
 * `autocomplete`.
 */
const REPLACED_FIELDS = [
  // A field that accepts negative numbers has no numeric keypad.
  '.number-field input',
  '[inputmode="decimal"]',
  '[inputmode="numeric"]:not([autocomplete])',
  '[type="password"]',
  SEARCH_FIELD,
  '[data-suggested="true"]',
].join()

/** The field whose text has been selected. While it has the focus, the next tap on it places the cursor. */
let selectedField: HTMLInputElement | null = null
let focusBeforeTap: Element | null = null
let timer: ReturnType<typeof setTimeout> | undefined

/**
 * Selects the text of the field that the user starts to edit with a tap on it or on its label, so that the next key
 * replaces the text. The next tap places the cursor. Text that the user selects by dragging stays selected.
 *
 * The focus alone doesn't tell when the user starts: a search field often keeps it while they read the results.
 */
export function selectOnTap(): void {
  document.addEventListener('pointerdown', onPointerDown, true)
  document.addEventListener('mousedown', deselectText, true)
  // By the time of this event, the browser has placed the cursor.
  document.addEventListener('click', onClick)
  // Enter ends the input.
  document.addEventListener('change', () => (selectedField = null), true)
  document.addEventListener('input', onInput, true)
}

/** Lists search while the user types, without Enter. The next tap usually starts another search. */
function onInput({ target }: Event): void {
  if ((target as Element).matches(SEARCH_FIELD)) selectedField = null
}

function onPointerDown({ target }: Event): void {
  clearTimeout(timer)
  focusBeforeTap = document.activeElement
  if (target !== selectedField || target !== focusBeforeTap) selectedField = null
}

/** On Android, the first tap on selected text keeps it selected. Deselect the text, so that this tap places the cursor. */
function deselectText({ button }: MouseEvent): void {
  // The right button opens a menu for the selected text.
  if (!selectedField || button !== 0) return
  const { selectionStart, selectionEnd } = selectedField
  if (selectionStart !== selectionEnd) selectedField.setSelectionRange(selectionEnd, selectionEnd)
}

function onClick({ target, detail }: MouseEvent): void {
  const field = document.activeElement as HTMLInputElement | null
  // Enter in a search field clicks its button, with the detail 0.
  const isTapped = detail > 0 && (field === target || field !== focusBeforeTap)
  if (!isTapped || field === selectedField || !field?.matches(REPLACED_FIELDS)) return
  const { selectionStart, selectionEnd } = field
  if (selectionStart === selectionEnd) selectText(field)
  else selectedField = field
}

/** Selects the text of a field that the user starts to edit. */
export function selectText(field: HTMLInputElement): void {
  const { value } = field
  selectedField = field
  field.select()
  // Safari may move the cursor after the current event. The user may already have typed something by then.
  timer = setTimeout(() => field === document.activeElement && field.value === value && field.select())
}
