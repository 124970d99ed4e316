import { onBeforeUnmount, readonly, ref, watch, type Ref } from 'vue'
import { MOMENT } from '@/util/holdTaps'

/**
 * True for a moment after buttons came or changed. A hasty second tap was meant for what stood in their place before:
 * it must not undo what the first one did.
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
      timer = setTimeout(() => (justChanged.value = false), MOMENT)
    },
    { immediate: true },
  )
  onBeforeUnmount(() => clearTimeout(timer))
  return readonly(justChanged)
}
