import { onBeforeUpdate, onMounted, onUpdated, type ShallowRef } from 'vue'

/**
 * Keeps the text of a focused field selected when the form changes it, for example because the plant's settings have
 * loaded. Otherwise, the user's next key would be added to the new text instead of replacing it.
 *
 * A tap on a field also ends the input in the previous one. If the form then changes the text of the tapped field, this
 * selects it for the same reason.
 */
export function keepTextSelected(field: Readonly<ShallowRef<HTMLInputElement | HTMLTextAreaElement | null>>): void {
  let wasSelected = false
  onBeforeUpdate(() => (wasSelected = isTextSelected(field.value)))
  onUpdated(() => wasSelected && field.value?.select())

  let textBeforeTap: string | undefined
  onMounted(() => {
    const input = field.value
    input?.addEventListener('pointerdown', () => (textBeforeTap = input.value))
    // By the time of this event, the browser has placed the cursor.
    input?.addEventListener('click', () => {
      if (textBeforeTap !== undefined && textBeforeTap !== input.value) input.select()
      textBeforeTap = undefined
    })
  })
}

function isTextSelected(field: HTMLInputElement | HTMLTextAreaElement | null): boolean {
  if (!field?.value || field !== document.activeElement) return false
  return field.selectionStart === 0 && field.selectionEnd === field.value.length
}
