import { Settings } from '@/config/settings'
import type { AMapApi } from './api'

interface ServiceGlobals {
  AMap?: AMapApi
  _AMapSecurityConfig?: { securityJsCode: string }
  onAMapLoad?: (error?: unknown) => void
}

/** Timeout for the script and for those that it loads itself, because it doesn't report if one of them fails. */
const SCRIPT_TIMEOUT_MS = 30_000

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
  const { key, securityCode, scriptAddress, version } = Settings.webMap
  const autocomplete = version.startsWith('1.') ? 'Autocomplete' : 'AutoComplete'
  // The app does not use TruckDriving and DragRoute at present.
  const plugins = ['Driving', 'TruckDriving', autocomplete, 'PlaceSearch', 'Geocoder', 'DragRoute']
  const script = document.createElement('script')
  script.charset = 'utf-8'
  script.referrerPolicy = 'no-referrer'
  const query = new URLSearchParams({
    v: version,
    key,
    plugin: plugins.map((name) => `AMap.${name}`).join(),
    callback: 'onAMapLoad',
  })
  script.src = `${scriptAddress}/maps?${query}`

  return new Promise((resolve, reject) => {
    const fail = () => reject(new Error('The map service is out of reach'))
    setTimeout(fail, SCRIPT_TIMEOUT_MS)
    script.onerror = fail
    globals._AMapSecurityConfig = { securityJsCode: securityCode }
    globals.onAMapLoad = (error) => {
      if (error || !globals.AMap) return fail()
      // On a slow connection, the script may load after the timeout. The next call can still use it.
      loading = Promise.resolve(globals.AMap)
      resolve(globals.AMap)
    }
    document.body.append(script)
  })
}
