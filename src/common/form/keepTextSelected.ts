import { onBeforeUpdate, onUpdated, type ShallowRef } from 'vue'

/**
 * Keeps the text of a focused field selected when the form changes it, for example because the plant's settings have
 * loaded. Otherwise, the user's next key would be added to the new text instead of replacing it.
 */
export function keepTextSelected(field: Readonly<ShallowRef<HTMLInputElement | HTMLTextAreaElement | null>>): void {
  let wasSelected = false
  onBeforeUpdate(() => (wasSelected = isTextSelected(field.value)))
  onUpdated(() => wasSelected && field.value?.select())
}

function isTextSelected(field: HTMLInputElement | HTMLTextAreaElement | null): boolean {
  if (!field?.value || field !== document.activeElement) return false
  return field.selectionStart === 0 && field.selectionEnd === field.value.length
}
