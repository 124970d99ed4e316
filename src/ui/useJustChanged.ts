import { onBeforeUnmount, readonly, ref, watch, type Ref } from 'vue'
import { TAP_BLOCK_MS } from './blockTaps'

/**
 * Returns a ref that is true for a moment after buttons have appeared or changed. A quick second tap was meant for the
 * previous button, and must not undo the first action.
 */
export function useJustChanged(buttons: () => readonly { title: string }[]): Readonly<Ref<boolean>> {
  const justChanged = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  watch(
    () =>
      buttons()
        .map(({ title }) => title)
        .join(),
    () => {
      justChanged.value = true
      clearTimeout(timer)
      timer = setTimeout(() => (justChanged.value = false), TAP_BLOCK_MS)
    },
    { immediate: true },
  )
  onBeforeUnmount(() => clearTimeout(timer))
  return readonly(justChanged)
}
