import type { DeviceEvent } from './types'

/** Separate from `document`, because native apps dispatch some events there under the same names. */
export const deviceEvents = new EventTarget()

/** Returns whether a listener handled the event, which it shows by calling `preventDefault()`. */
export function dispatchDeviceEvent(name: DeviceEvent): boolean {
  return !deviceEvents.dispatchEvent(new Event(name, { cancelable: true }))
}
