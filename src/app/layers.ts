import { onScopeDispose, watch } from 'vue'

type Close = () => void

/** What lies over the screen, the topmost last. */
const layers: Close[] = []

/** Names something that lies over the screen; gives the way to take it off the list when it closes by itself. */
export function addLayer(close: Close): () => void {
  layers.push(close)
  return () => {
    const at = layers.lastIndexOf(close)
    if (at >= 0) layers.splice(at, 1)
  }
}

/** While it is open, the way back closes it first: what was typed below must not be lost. */
export function useLayer(open: () => boolean, close: Close): void {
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

/** Tells whether there was something to close. */
export function closeTopLayer(): boolean {
  const close = layers.at(-1)
  close?.()
  return close !== undefined
}
