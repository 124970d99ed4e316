import { onBeforeUnmount, readonly, ref, watch, type Ref } from 'vue'
import { TAP_BLOCK_MS } from './blockTaps'

/**
 * True for a moment after buttons have come or changed: a hasty second tap was meant for the button that stood there
 * before, and must not undo what the first one did.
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
