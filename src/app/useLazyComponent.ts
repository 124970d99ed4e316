import { defineComponent, h, onBeforeUnmount, onMounted, onUpdated, shallowRef, type Component } from 'vue'
import { importOrReload } from './importOrReload'
import { withLoadingScreen } from './loadingScreen'

/**
 * Creates a component that loads after the screen, such as a dialog. With `isUsed` false, it loads only when it is
 * opened. If loading fails, the user is told, the component closes, and the next tap tries again. The component opens
 * by its `v-model`. Without a `v-model`, render it only while it is open, and handle its `close` event.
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
