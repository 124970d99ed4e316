import type { DeviceEvent } from './types'

/** Where the device's events are heard: phone shells report some of theirs on the document, under the same names. */
export const deviceEvents = new EventTarget()

/** Answers whether somebody handled the event. */
export function reportEvent(name: DeviceEvent): boolean {
  return !deviceEvents.dispatchEvent(new Event(name, { cancelable: true }))
}
