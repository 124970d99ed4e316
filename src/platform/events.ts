import type { DeviceEvent } from './types'

/** Answers whether somebody handled the event. */
export function reportEvent(name: DeviceEvent): boolean {
  return !document.dispatchEvent(new Event(name, { cancelable: true }))
}
