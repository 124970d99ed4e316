import { onScopeDispose, watch } from 'vue'
import { addLayer } from '@/util/layers'

export { addLayer, closeTopLayer } from '@/util/layers'

/** While it is open, the way back closes it first: what was typed below must not be lost. */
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
