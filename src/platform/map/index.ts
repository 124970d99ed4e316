import { Settings } from '@/config/settings'
import type { MapOptions, WebMap } from './types'

export type * from './types'

/**
 * Returns a function that draws a map into an element. It uses the map service if there is a key, and rejects if the
 * service fails.
 */
export async function importMaps(): Promise<(element: HTMLElement, options: MapOptions) => Promise<WebMap>> {
  const { createMap } = Settings.webMap.key ? await import('./amap/map') : await import('./local/map')
  return createMap
}
