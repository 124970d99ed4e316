import { HotUpdateError } from '../errors'
import type { Permission } from '../types'
import { simulatedPhone, type PhoneState, type SimulatedPhone } from './phone'
import type { PhoneMethod } from './recordCalls'

declare global {
  interface Window {
    /** Lets end-to-end tests control the phone. */
    __phone__?: SimulatedPhone
  }
}

/**
 * Creates a simulated phone from the URL's parameters, such as
 * `/?phone=android&version=0.1.17&downloadTime=3000#/`. This works in development and in builds with
 * `VITE_SIMULATED_PHONE=true`:
 *
 * - `phone`: "android" or "ios"; without it, no phone is simulated
 * - `version`: the installed version; `id`: the device's id, empty for none
 * - `refuse`: permissions that the user refuses, such as `storageWriting,camera`
 * - `position`: longitude and latitude, such as `120.2,30.2`
 * - `apps`: package names or URL schemes of other apps on the phone
 * - `bundle`: the result of a hot update: "new", "none" or an error code
 * - `downloadTime`: duration of a download in ms; `downloadBreaksAt`: the fraction after which it fails, such as `0.4`
 * - `picture`, `clip`, `scan`: empty if the user cancels the camera, a recording or the scanner
 * - `scan`: the text of the scanned code; `text`: the lines of text in a picture, such as `毛重,49.35`
 * - `transcodingTime`: time to convert a recording, in ms
 * - `fail`: methods that fail, such as `position.current,push.setAlias`
 *
 * Tests can access the phone as `window.__phone__`. They can read and change its `state`, and call the other methods of
 * `SimulatedPhone`, for example to make a feature fail.
 */
export function phoneFromUrl(search: string): SimulatedPhone | undefined {
  const query = new URLSearchParams(search)
  const platform = { android: 'Android', ios: 'iOS' }[query.get('phone')?.toLowerCase() ?? ''] as
    'Android' | 'iOS' | undefined
  if (!platform) return undefined

  const phone = simulatedPhone({ platform })
  const { state } = phone
  const settings: Record<string, (value: string) => void> = {
    version: (value) => (state.version = value),
    id: (value) => (state.id = value || null),
    refuse: (value) => value.split(',').forEach((name) => (state.permissions[name as Permission] = 'refused')),
    position: (value) => (state.position = positionOf(value)),
    apps: (value) => (state.apps = value.split(',')),
    bundle: (value) => (state.bundle = bundleOf(value)),
    downloadTime: (value) => (state.downloadTime = Number(value)),
    downloadBreaksAt: (value) => (state.downloadBreaksAt = Number(value)),
    picture: (value) => (state.picture = value || null),
    clip: (value) => value || (state.clip = null),
    scan: (value) => (state.scan = value || null),
    text: (value) => (state.text = value.split(',')),
    transcodingTime: (value) => (state.transcodingTime = Number(value)),
    fail: (value) => value.split(',').forEach((method) => phone.fail(method as PhoneMethod)),
  }
  query.forEach((value, name) => settings[name]?.(value))
  window.__phone__ = phone
  return phone
}

function positionOf(value: string): PhoneState['position'] {
  const [longitude = 0, latitude = 0] = value.split(',').map(Number)
  return { longitude, latitude, accuracy: 10 }
}

function bundleOf(value: string): PhoneState['bundle'] {
  return value === 'new' || value === 'none' ? value : new HotUpdateError(Number(value), 'Simulated')
}
