import type { DeviceEvent } from './types'

/** Separate from `document`, because native apps dispatch some events there under the same names. */
export const deviceEvents = new EventTarget()

/** Dispatches an event. Returns true if a listener has handled it, which means that it called `preventDefault()`. */
export function dispatchDeviceEvent(name: DeviceEvent): boolean {
  return !deviceEvents.dispatchEvent(new Event(name, { cancelable: true }))
}
