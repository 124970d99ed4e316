import { Settings } from '@/config/settings'
import type { MapOptions, WebMap } from './types'

export type * from './types'

/** Draws a map into the element, by the map service if there is a key. Rejects when the service fails. */
export async function openMap(element: HTMLElement, options: MapOptions): Promise<WebMap> {
  const { key, scriptAddress } = Settings.webMap
  const { createMap } = key && scriptAddress ? await import('./amap/map') : await import('./local/map')
  return createMap(element, options)
}
