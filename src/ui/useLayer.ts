import { onScopeDispose, watch } from 'vue'
import { addLayer } from '@/util/layers'

export { closeTopLayer, keepFocus } from '@/util/layers'

/** While it is open, going back closes it first, so that nothing typed below is lost. */
export function useLayer(open: () => boolean, close: () => void): void {
  let remove: (() => void) | undefined
  const stop = watch(
    open,
    (opens) => {
      remove?.()
      remove = opens ? addLayer(close) : undefined
    },
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => {
    stop()
    remove?.()
  })
}
