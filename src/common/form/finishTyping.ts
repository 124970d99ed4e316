import { notify } from '@/store/notify'

/** How often number fields have corrected themselves: in all, and up to the start of the current tap. */
let corrections = 0
let seen = 0

for (const begin of ['pointerdown', 'keydown'])
  window.addEventListener(begin, () => (seen = corrections), { capture: true, passive: true })

/** Tells that a field has changed what was typed: a number beyond its bounds, or a text that is no number. */
export function notifyCorrection(unread = ''): void {
  corrections += 1
  notify(unread ? `“${unread}”不是数字，请重新输入` : '输入的数值已自动调整，请确认后再提交', 'warning')
}

/**
 * Finishes typing before a button acts, because on some phones a tap does not leave the field. False if this tap has
 * made a field correct its number: the user has not seen that yet, and taps again if he agrees.
 */
export function finishTyping(): boolean {
  const field = document.activeElement
  if (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement) field.blur()
  const isUncorrected = seen === corrections
  seen = corrections
  return isUncorrected
}
