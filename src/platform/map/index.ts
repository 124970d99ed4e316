import { Settings } from '@/config/settings'
import type { MapOptions, WebMap } from './types'

export type * from './types'

/** Brings what draws a map into an element: the map service if there is a key. Drawing rejects when the service fails. */
export async function importMaps(): Promise<(element: HTMLElement, options: MapOptions) => Promise<WebMap>> {
  const { createMap } = Settings.webMap.key ? await import('./amap/map') : await import('./local/map')
  return createMap
}
