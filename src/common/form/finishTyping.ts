import { tell } from '@/store/tell'

/** How many numbers fields have changed by themselves, in all and when the present tap began. */
let corrections = 0
let seen = 0

for (const begin of ['pointerdown', 'keydown'])
  window.addEventListener(begin, () => (seen = corrections), { capture: true, passive: true })

/** A field has changed what was typed, such as a number beyond its bounds. */
export function noteCorrection(): void {
  corrections += 1
}

/**
 * Ends what is being typed before a button acts on it: on some phones a tap leaves the last field open. False when a
 * number was changed by this very tap, which the user has not seen: he taps again if he means it.
 */
export function finishTyping(): boolean {
  const field = document.activeElement
  if (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement) field.blur()
  if (seen === corrections) return true
  seen = corrections
  tell('输入的数值已自动调整，请确认后再提交', 'warning')
  return false
}
