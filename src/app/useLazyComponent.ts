import { defineComponent, h, onBeforeUnmount, onMounted, onUpdated, shallowRef, type Component } from 'vue'
import { importOrReload } from './importOrReload'
import { withLoadingScreen } from './loadingScreen'

/**
 * A part of a screen that is not needed at once, such as a dialog. It loads right after the screen, unless `isUsed` is
 * false. If loading fails, the user is told, the part closes, and the next tap tries again. The component opens by its
 * `v-model`, or else exists only while it is open and has a `close` event.
 */
export function useLazyComponent<C extends Component>(load: () => Promise<{ default: C }>, isUsed = true): C {
  const part = shallowRef<C>()
  const fetchPart = async () => void (part.value = (await load()).default)
  onMounted(() => isUsed && fetchPart().catch(() => undefined))

  return defineComponent({
    inheritAttrs: false,
    setup(_, { attrs, slots }) {
      let isLoading = false
      let isMounted = true
      onMounted(loadIfOpen)
      onUpdated(loadIfOpen)
      onBeforeUnmount(() => (isMounted = false))

      async function loadIfOpen(): Promise<void> {
        if (part.value || isLoading || attrs.modelValue === false) return
        isLoading = true
        await withLoadingScreen(importOrReload(fetchPart, () => isMounted).catch(() => undefined))
        isLoading = false
        if (!part.value) close()
      }

      function close(): void {
        const listener = attrs[attrs.modelValue === true ? 'onUpdate:modelValue' : 'onClose']
        if (typeof listener === 'function') listener(false)
      }

      return () => part.value && h(part.value, attrs, slots)
    },
  }) as Component as C
}
