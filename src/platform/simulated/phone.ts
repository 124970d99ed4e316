import { browserPlatform } from '../browser'
import { HotUpdateError, UnavailableError } from '../errors'
import { dispatchDeviceEvent } from '../events'
import type { Permission, Platform, PlatformName, Position, PushMessage } from '../types'
import { memoryFiles } from './files'
import { memoryCamera, memoryVideo, sampleClip, samplePicture } from './media'
import { recordCalls, type CallRecorder } from './recordCalls'

/** The state of the phone, including changes by the app. Tests can set all values at any time. */
export interface PhoneState {
  platform: PlatformName
  id: string | null
  version: string
  /** Permissions without an entry are granted on request. */
  permissions: Partial<Record<Permission, 'granted' | 'granted on request' | 'refused'>>
  position: Position
  sim: Record<string, unknown>
  /** Package names or URL schemes of the other installed apps; "weChat" for the payment app. */
  apps: string[]
  /** The result of the next hot update. */
  bundle: 'new' | 'none' | HotUpdateError
  /** Files by directory and path, such as "externalData/kro0.1.18.apk"; null is a folder. */
  files: Map<string, Blob | null>
  /** Loads the files that the app downloads. */
  fetch: typeof fetch
  /** The duration of a download, in ms. */
  downloadTime: number
  /** The fraction (0 to 1) after which downloads fail. With 1 they succeed. */
  downloadBreaksAt: number
  /** The next picture as a data URL, the next recording and the next scanned code; null if the user cancels. */
  picture: string | null
  clip: File | null
  scan: string | null
  /** Simulates a phone with little memory, which kills the app while its camera, its gallery or a recording is open. */
  killsApp: boolean
  /** The lines of text in the camera's next picture. */
  text: string[]
  /** The time to transcode or compress a recording, in ms. */
  transcodingTime: number
  badge: number
  alias: string
  tags: string[]
  /** True after the user has closed the app with the back key. */
  isClosed: boolean
}

export interface SimulatedPhone extends Platform, CallRecorder {
  state: PhoneState
  pressBack(): void
  pushMessage(message: PushMessage): void
}

/** Stores the progress of a hot update across restarts. */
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
    isClosed: false,
    ...settings,
  }
  let isPreviewRunning = false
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
    // The page stays open so that tests can check it. `calls` records the address.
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
        if (state.downloadTime) await new Promise((resolve) => setTimeout(resolve, state.downloadTime))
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
      async start() {
        if (isPreviewRunning) throw new Error('camera already started')
        isPreviewRunning = true
      },
      take: async () => state.picture ?? samplePicture,
      stop: async () => void (isPreviewRunning = false),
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
    pressBack: () => void (state.isClosed = !dispatchDeviceEvent('backbutton')),
    pushMessage: (message) => handleMessage(message),
  }
}
