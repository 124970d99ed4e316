import type { Permission, Permissions } from '../types'
import { Camera, Filesystem } from './plugins'

interface PermissionHandler {
  check(): Promise<boolean>
  request(): Promise<boolean>
}

let isMicrophoneGranted = false

const permissionHandlers: Record<Permission, PermissionHandler> = {
  storageWriting: {
    check: async () => (await Filesystem.checkPermissions()).publicStorage === 'granted',
    request: async () => (await Filesystem.requestPermissions()).publicStorage === 'granted',
  },
  camera: {
    check: async () => (await Camera.checkPermissions()).camera === 'granted',
    request: async () => (await Camera.requestPermissions({ permissions: ['camera'] })).camera === 'granted',
  },
  // Recording needs no plugin: the web view can do it, and the system asks the user for permission the first time.
  microphone: {
    check: async () => isMicrophoneGranted,
    async request() {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true }).catch(() => undefined)
      stream?.getTracks().forEach((track) => track.stop())
      return (isMicrophoneGranted = Boolean(stream))
    },
  },
  // Always granted, because no plugin needs it. Reading the SIM card fails anyway, because it isn't supported.
  phoneState: { check: async () => true, request: async () => true },
}

export const phonePermissions: Permissions = {
  check: (permission) => permissionHandlers[permission].check(),
  request: (permission) => permissionHandlers[permission].request(),
}
