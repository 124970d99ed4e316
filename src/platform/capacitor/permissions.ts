import type { Permission, Permissions } from '../types'
import { Camera, Filesystem } from './plugins'

interface Permit {
  check(): Promise<boolean>
  request(): Promise<boolean>
}

let listenedBefore = false

const permits: Record<Permission, Permit> = {
  storageWriting: {
    check: async () => (await Filesystem.checkPermissions()).publicStorage === 'granted',
    request: async () => (await Filesystem.requestPermissions()).publicStorage === 'granted',
  },
  camera: {
    check: async () => (await Camera.checkPermissions()).camera === 'granted',
    request: async () => (await Camera.requestPermissions({ permissions: ['camera'] })).camera === 'granted',
  },
  // The page itself records, and the shell asks the user when it first does.
  microphone: {
    check: async () => listenedBefore,
    async request() {
      const sound = await navigator.mediaDevices.getUserMedia({ audio: true }).catch(() => undefined)
      sound?.getTracks().forEach((track) => track.stop())
      return (listenedBefore = Boolean(sound))
    },
  },
  // Nothing here needs it: the SIM card itself says that it cannot be read.
  phoneState: { check: async () => true, request: async () => true },
}

export const phonePermissions: Permissions = {
  check: (permission) => permits[permission].check(),
  request: (permission) => permits[permission].request(),
}
