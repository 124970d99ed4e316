import { notify } from '@/store/notify'

/** How many times number fields have corrected their input: in total, and before the current tap or key press. */
let corrections = 0
let correctionsBeforeTap = 0

for (const eventName of ['pointerdown', 'keydown'])
  window.addEventListener(eventName, () => (correctionsBeforeTap = corrections), { capture: true, passive: true })

/**
 * Tells the user that a number field has corrected their input. `invalidText` is the input if it was not a number. It
 * is empty if the field has rounded or limited the number, or filled in a missing one.
 */
export function notifyCorrection(invalidText = ''): void {
  corrections += 1
  notify(invalidText ? `“${invalidText}”不是数字，请重新输入` : '输入的数值已自动调整，请确认后再提交', 'warning')
}

/**
 * Takes the focus from the current field before a button acts, because on some phones a tap doesn't. Returns false if
 * this tap has made a field correct its number: the user should see the new number first, and tap again to accept it.
 */
export function finishTyping(): boolean {
  const field = document.activeElement
  if (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement) field.blur()
  const isUncorrected = correctionsBeforeTap === corrections
  correctionsBeforeTap = corrections
  return isUncorrected
}
