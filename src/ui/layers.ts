import { nextTick, onScopeDispose, watch } from 'vue'
import { lastOf } from '@/util/values'
import { blockTaps } from './blockTaps'

interface Layer {
  close: () => void
  restoreFocus: () => void
}

/** What lies over the screen, the topmost last. */
const layers: Layer[] = []

/**
 * Registers a layer over the screen; the returned function unregisters it when it closes. The focus goes back to where it
 * was before.
 */
export function addLayer(close: () => void): () => void {
  const layer = { close, restoreFocus: saveFocus() }
  layers.push(layer)
  blockTaps()
  return () => {
    const at = layers.indexOf(layer)
    if (at < 0) return
    layers.splice(at, 1)
    blockTaps()
    const above = layers[at]
    // What was opened from it may outlive it, and leads back for both.
    if (above) {
      above.restoreFocus = layer.restoreFocus
      // The layer above may hold no focus: the order guide becomes one at its first change, while a picker is open.
      void nextTick(layer.restoreFocus)
    } else {
      blurClosedLayer()
      layer.restoreFocus()
    }
  }
}

/** What is closing must not hold the focus, even if nothing else can take it: then the next screen does. */
function blurClosedLayer(): void {
  const { activeElement } = document
  if (activeElement instanceof HTMLElement && !activeElement.closest('.content')) activeElement.blur()
}

/** Whether anything lies over the screen. */
export function hasLayers(): boolean {
  return layers.length > 0
}

/** Remembers what has the focus; the returned function gives it back if it has been lost. */
export function saveFocus(): () => void {
  const holder = document.activeElement
  return () => {
    if (document.activeElement === document.body && holder instanceof HTMLElement) holder.focus({ preventScroll: true })
  }
}

/** Returns whether there was a layer to close. */
export function closeTopLayer(): boolean {
  const top = lastOf(layers)
  top?.close()
  return top !== undefined
}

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
