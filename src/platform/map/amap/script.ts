import { Settings } from '@/config/settings'
import type { AMapApi } from './api'

interface ServiceGlobals {
  AMap?: AMapApi
  _AMapSecurityConfig?: { securityJsCode: string }
  onAMapLoad?: () => void
}

const PLUGINS = ['Driving', 'TruckDriving', 'Autocomplete', 'PlaceSearch', 'Geocoder', 'DragRoute']

let loading: Promise<AMapApi> | undefined

/** Loads the map service once; after a failure the next call tries again. */
export function funcLoadAmap(): Promise<AMapApi> {
  loading ??= loadScript().catch((error: unknown) => {
    loading = undefined
    throw error
  })
  return loading
}

function loadScript(): Promise<AMapApi> {
  const globals = window as ServiceGlobals
  const { key, securityCode, scriptAddress } = Settings.webMap
  const script = document.createElement('script')
  script.charset = 'utf-8'
  script.referrerPolicy = 'no-referrer'
  const query = new URLSearchParams({
    v: '1.4.10',
    key,
    plugin: PLUGINS.map((name) => `AMap.${name}`).join(),
    callback: 'onAMapLoad',
  })
  script.src = `${scriptAddress}/maps?${query}`

  return new Promise((resolve, reject) => {
    globals._AMapSecurityConfig = { securityJsCode: securityCode }
    globals.onAMapLoad = () => (globals.AMap ? resolve(globals.AMap) : reject(new Error('The map service is empty')))
    script.onerror = () => {
      script.remove()
      reject(new Error('The map service is out of reach'))
    }
    document.body.append(script)
  })
}
