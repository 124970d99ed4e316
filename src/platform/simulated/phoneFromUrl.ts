import { HotUpdateError } from '../errors'
import type { Permission } from '../types'
import { simulatedPhone, type PhoneState, type SimulatedPhone } from './phone'
import type { Ability } from './recordCalls'

declare global {
  interface Window {
    /** Lets browser journeys drive the phone. */
    __phone__?: SimulatedPhone
  }
}

/**
 * In development, and in a client built with `VITE_SIMULATED_PHONE=true`, the page's address turns it into a
 * phone, as in `/?phone=android&version=0.1.17&downloadTime=3000#/`:
 *
 * - `phone`: "android" or "ios"; without it the page stays a page
 * - `version`: the installed package; `id`: the device's id, empty for none
 * - `refuse`: permissions that the user refuses, as in `storageWriting,camera`
 * - `position`: longitude and latitude, as in `120.2,30.2`
 * - `apps`: package names or URL schemes of other apps on the phone
 * - `bundle`: what a hot update meets: "new", "none" or the code of an error
 * - `downloadTime`: ms that a transfer takes; `downloadBreaksAt`: the part after which it fails, as in `0.4`
 * - `picture`, `clip`, `scan`: empty when the user backs out of the camera, a recording or the scanner; `scan`: the
 *   code's text; `text`: the lines of text in a picture, as in `毛重,49.35`
 * - `transcodingTime`: ms that a recording's conversion takes
 * - `fail`: abilities that fail, as in `position.current,push.setAlias`
 *
 * From then on `window.__phone__` is the phone: its `state` can be read and changed, and `pushMessage`, `pressBack`,
 * `fail` and `mend` drive it.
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
    fail: (value) => value.split(',').forEach((ability) => phone.fail(ability as Ability)),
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
