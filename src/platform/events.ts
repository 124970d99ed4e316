import type { DeviceEvent } from './types'

/** Separate from the document, because phone shells report some events there under the same names. */
export const deviceEvents = new EventTarget()

/** Returns whether somebody handled the event. */
export function dispatchDeviceEvent(name: DeviceEvent): boolean {
  return !deviceEvents.dispatchEvent(new Event(name, { cancelable: true }))
}
