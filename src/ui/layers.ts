import { nextTick, onScopeDispose, watch } from 'vue'
import { lastOf } from '@/util/values'

interface Layer {
  close: () => void
  restoreFocus: () => void
}

/** The open layers above the screen, such as dialogs and sheets; the topmost is last. */
const layers: Layer[] = []

/** Registers a layer above the screen. Call the returned function when the layer closes: it also restores the focus. */
export function addLayer(close: () => void): () => void {
  const layer = { close, restoreFocus: saveFocus() }
  layers.push(layer)
  return () => {
    const index = layers.indexOf(layer)
    if (index < 0) return
    layers.splice(index, 1)
    const layerAbove = layers[index]
    // A later layer is still open. When it closes, it returns the focus to the element that had it before. If that was
    // part of this layer, it no longer exists. The focus then returns to where it was before this layer opened.
    if (layerAbove) {
      const { restoreFocus } = layerAbove
      layerAbove.restoreFocus = () => {
        restoreFocus()
        layer.restoreFocus()
      }
      // If no element has the focus now, restore it at once. This happens if the later layer never took the focus.
      void nextTick(layer.restoreFocus)
    } else {
      blurClosedLayer()
      layer.restoreFocus()
    }
  }
}

/** Removes the focus from a closing layer, so that `restoreFocus` or the next screen can set it. */
function blurClosedLayer(): void {
  const { activeElement } = document
  if (activeElement instanceof HTMLElement && !activeElement.closest('.content')) activeElement.blur()
}

export function hasLayers(): boolean {
  return layers.length > 0
}

/** Returns a function that restores the current focus, if no element has the focus by then. */
export function saveFocus(): () => void {
  const focusedElement = document.activeElement
  return () => {
    if (document.activeElement === document.body && focusedElement instanceof HTMLElement)
      focusedElement.focus({ preventScroll: true })
  }
}

/** Closes the topmost layer. Returns false if there is none. */
export function closeTopLayer(): boolean {
  const top = lastOf(layers)
  top?.close()
  return top !== undefined
}

/** Registers a layer while `isOpen` returns true. Going back then closes only the layer, so that no input is lost. */
export function useLayer(isOpen: () => boolean, close: () => void): void {
  let remove: (() => void) | undefined
  const stop = watch(
    isOpen,
    (open) => {
      remove?.()
      remove = open ? addLayer(close) : undefined
    },
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => {
    stop()
    remove?.()
  })
}
