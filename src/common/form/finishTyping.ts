import { tell } from '@/store/tell'

/** How often number fields have corrected themselves: in all, and up to the start of the current tap. */
let corrections = 0
let seen = 0

for (const begin of ['pointerdown', 'keydown'])
  window.addEventListener(begin, () => (seen = corrections), { capture: true, passive: true })

/** Called when a field has changed what was typed, such as a number beyond its bounds. */
export function noteCorrection(): void {
  corrections += 1
}

/**
 * Finishes typing before a button acts, because on some phones a tap does not leave the field. False if this tap has
 * made a field correct its number: the user has not seen that yet, and taps again if he agrees.
 */
export function finishTyping(): boolean {
  const field = document.activeElement
  if (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement) field.blur()
  if (seen === corrections) return true
  seen = corrections
  tell('输入的数值已自动调整，请确认后再提交', 'warning')
  return false
}
