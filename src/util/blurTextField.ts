/** Takes the focus from the current text field. Number fields apply their text only then. */
export function blurTextField(): void {
  const field = document.activeElement
  if (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement) field.blur()
}
