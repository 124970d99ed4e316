import { defineComponent, h, onBeforeUnmount, onMounted, onUpdated, shallowRef, type Component } from 'vue'
import { importOrReload } from './importOrReload'
import { withLoadingBar } from './screenLoading'

/**
 * Creates a component that loads after the screen, such as a dialog. If `preload` is false, it loads only when it is
 * opened. If loading fails then, the page reloads. If the server is unreachable, the user sees an error instead, the
 * component closes, and the next tap tries again.
 *
 * Open the component by its `v-model`. If it has none, render it only while it is open, and handle its `close` event.
 */
export function useLazyComponent<C extends Component>(load: () => Promise<{ default: C }>, preload = true): C {
  const component = shallowRef<C>()
  const loadComponent = async () => void (component.value = (await load()).default)
  onMounted(() => preload && loadComponent().catch(() => undefined))

  return defineComponent({
    inheritAttrs: false,
    setup(_, { attrs, slots }) {
      let isLoading = false
      let isMounted = true
      onMounted(loadIfOpen)
      onUpdated(loadIfOpen)
      onBeforeUnmount(() => (isMounted = false))

      async function loadIfOpen(): Promise<void> {
        if (component.value || isLoading || attrs.modelValue === false) return
        isLoading = true
        await withLoadingBar(importOrReload(loadComponent, () => isMounted).catch(() => undefined))
        isLoading = false
        if (!component.value) close()
      }

      function close(): void {
        const listener = attrs[attrs.modelValue === true ? 'onUpdate:modelValue' : 'onClose']
        if (typeof listener === 'function') listener(false)
      }

      return () => component.value && h(component.value, attrs, slots)
    },
  }) as Component as C
}
