import { browserPlatform } from '../browser'
import { HotUpdateError, UnavailableError } from '../errors'
import { dispatchDeviceEvent } from '../events'
import type { Permission, Platform, PlatformName, Position, PushMessage } from '../types'
import { memoryFiles } from './files'
import { memoryCamera, memoryVideo, sampleClip, samplePicture } from './media'
import { recordCalls, type CallRecorder } from './recordCalls'

/** The state of the phone, and what the client has changed in it; tests may set all of it at any time. */
export interface PhoneState {
  platform: PlatformName
  id: string | null
  version: string
  /** Permissions without an entry are granted on request. */
  permissions: Partial<Record<Permission, 'granted' | 'granted on request' | 'refused'>>
  position: Position
  sim: Record<string, unknown>
  /** Package names or URL schemes of the apps beside the client; "weChat" for the payment app. */
  apps: string[]
  /** The result of the next hot update. */
  bundle: 'new' | 'none' | HotUpdateError
  /** By directory and path, as in "externalData/kro0.1.18.apk"; null is a folder. */
  files: Map<string, Blob | null>
  fetch: typeof fetch
  /** How long a transfer takes, in ms. */
  downloadTime: number
  /** The part from 0 to 1 after which transfers break off; 1 lets them through. */
  downloadBreaksAt: number
  /** The camera's next picture as a data URL, the next recording and the next code; null when the user backs out. */
  picture: string | null
  clip: File | null
  scan: string | null
  /** Short of memory, the phone ends the client while its camera, its gallery or a recording is open. */
  killsApp: boolean
  /** The lines of text in the camera's next picture. */
  text: string[]
  /** How long it takes to transcode or compress a recording, in ms. */
  transcodingTime: number
  badge: number
  alias: string
  tags: string[]
  /** The user has left the client with the back key. */
  left: boolean
}

export interface SimulatedPhone extends Platform, CallRecorder {
  state: PhoneState
  pressBack(): void
  pushMessage(message: PushMessage): void
}

/** How far a hot update has come, which a restart must not forget. */
const UPDATE_KEY = 'simulatedScreens'

export function simulatedPhone(settings: Partial<PhoneState> = {}): SimulatedPhone {
  const state: PhoneState = {
    platform: 'Android',
    id: 'simulated-phone',
    version: '0.1.17',
    permissions: {},
    position: { longitude: 120.2, latitude: 30.2, accuracy: 10 },
    sim: { carrierName: 'Simulated', countryCode: 'cn' },
    apps: [],
    bundle: 'none',
    files: new Map(),
    fetch: (address, options) => fetch(address, options),
    downloadTime: 0,
    downloadBreaksAt: 1,
    picture: samplePicture,
    clip: sampleClip,
    scan: 'simulated-code',
    killsApp: false,
    text: [],
    transcodingTime: 0,
    badge: 0,
    alias: '',
    tags: [],
    left: false,
    ...settings,
  }
  let handleMessage: (message: PushMessage) => void = () => undefined
  const abilities: Omit<Platform, 'device' | 'start'> = {
    splash: { hide: async () => undefined },
    keepAwake: { start: async () => undefined },
    iconBadge: {
      clear: async () => void (state.badge = 0),
      set: async (count) => void (state.badge = count),
    },
    appInfo: { version: async () => state.version },
    permissions: {
      check: async (permission) => state.permissions[permission] === 'granted',
      async request(permission) {
        if (state.permissions[permission] === 'refused') return false
        state.permissions[permission] = 'granted'
        return true
      },
    },
    files: memoryFiles(state),
    // The page stays, so that a test can look at it; `calls` shows what was opened.
    opener: { inWebView: async () => undefined, inSystemBrowser: async () => undefined },
    push: {
      init: async () => undefined,
      registrationId: async () => 'simulated-registration',
      setAlias: async ({ alias }) => void (state.alias = alias),
      setTags: async ({ tags }) => void (state.tags = tags),
      deleteAlias: async () => void (state.alias = ''),
      cleanTags: async () => void (state.tags = []),
      clearNotifications: async () => undefined,
      onMessage: (handler) => void (handleMessage = handler),
      onNotification: () => undefined,
      onNotificationOpened: () => undefined,
    },
    hotUpdate: {
      async confirm() {
        if (sessionStorage.getItem(UPDATE_KEY) !== 'installed') return
        sessionStorage.setItem(UPDATE_KEY, 'confirmed')
        dispatchDeviceEvent('chcp_updateInstalled')
      },
      async fetch() {
        if (state.downloadTime) await new Promise((go) => setTimeout(go, state.downloadTime))
        if (state.bundle instanceof HotUpdateError) throw state.bundle
        return state.bundle === 'new' && sessionStorage.getItem(UPDATE_KEY) === null
      },
      install: async () => sessionStorage.setItem(UPDATE_KEY, 'installed'),
      restart: async () => location.reload(),
    },
    sim: { read: async () => state.sim },
    position: { current: async () => state.position },
    appLauncher: {
      isInstalled: async (app) => state.apps.includes(app),
      async launch(_address, androidPackage) {
        if (state.platform === 'Android' && !state.apps.includes(androidPackage))
          throw new UnavailableError(androidPackage)
      },
    },
    audio: browserPlatform.audio,
    recorder: browserPlatform.recorder,
    camera: memoryCamera(state),
    cameraPreview: {
      start: async () => undefined,
      take: async () => state.picture ?? samplePicture,
      stop: async () => undefined,
    },
    textReader: { read: async () => state.text },
    video: memoryVideo(state),
    weChat: { isInstalled: async () => state.apps.includes('weChat'), pay: async () => undefined },
    scanner: { scan: async () => state.scan ?? undefined },
    voice: browserPlatform.voice,
  }

  return {
    ...recordCalls(abilities),
    device: {
      get platform() {
        return state.platform
      },
      get id() {
        return state.id
      },
    },
    start: async () => void dispatchDeviceEvent('deviceready'),
    state,
    pressBack: () => void (state.left = !dispatchDeviceEvent('backbutton')),
    pushMessage: (message) => handleMessage(message),
  }
}
