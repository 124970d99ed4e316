import { onScopeDispose, watch } from 'vue'
import { lastOf } from '@/util/values'
import { holdTaps } from './holdTaps'

type Close = () => void

/** Functions that close what lies over the screen, the topmost last. */
const layers: Close[] = []

/** Registers a layer over the screen; the returned function unregisters it when it closes by itself. */
export function addLayer(close: Close): () => void {
  layers.push(close)
  holdTaps()
  return () => {
    const at = layers.lastIndexOf(close)
    if (at < 0) return
    layers.splice(at, 1)
    holdTaps()
  }
}

/** Whether anything lies over the screen. */
export function hasLayers(): boolean {
  return layers.length > 0
}

/** Remembers what has the focus; the returned function gives it back. */
export function keepFocus(): () => void {
  const opener = document.activeElement
  return () => {
    // What is closing must not hold it, even if the opener is busy or gone: then the next screen takes it.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    if (opener instanceof HTMLElement) opener.focus({ preventScroll: true })
  }
}

/** Returns whether there was a layer to close. */
export function closeTopLayer(): boolean {
  const close = lastOf(layers)
  close?.()
  return close !== undefined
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
