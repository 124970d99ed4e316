import { lastOf } from './values'
import { holdTaps } from './holdTaps'

type Close = () => void

/** What lies over the screen, the topmost last. */
const layers: Close[] = []

/** Names something that lies over the screen; gives the way to take it off the list when it closes by itself. */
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

/** Tells whether there was something to close. */
export function closeTopLayer(): boolean {
  const close = lastOf(layers)
  close?.()
  return close !== undefined
}
