import { UnavailableError } from '../errors'
import { dispatchDeviceEvent } from '../events'
import type { Platform } from '../types'
import { pagePlayer } from './audio'
import { choosePicture } from './camera'
import { wakeLock } from './wakeLock'

const noFiles = unavailable('The file system')
const noPush = unavailable('Push')
const noHotUpdate = unavailable('Hot update')
const noPreview = unavailable('A camera preview')
const noVideo = unavailable('Video recording')

/** The app as a web page in a browser. */
export const browserPlatform: Platform = {
  device: { platform: 'browser', id: null },

  async start() {
    document.addEventListener(
      'visibilitychange',
      () => document.visibilityState === 'visible' && dispatchDeviceEvent('resume'),
    )
    dispatchDeviceEvent('deviceready')
  },

  splash: { hide: async () => undefined },
  keepAwake: wakeLock,

  /** Only installed web apps have an icon. */
  iconBadge: {
    clear: async () => navigator.clearAppBadge?.().catch(() => undefined),
    set: async (count) => navigator.setAppBadge?.(count).catch(() => undefined),
  },

  appInfo: { version: async () => '' },

  /** The browser itself asks the user when the page first uses a feature. */
  permissions: { check: async () => true, request: async () => true },

  files: {
    list: noFiles,
    createFolder: noFiles,
    exists: noFiles,
    size: noFiles,
    read: noFiles,
    remove: noFiles,
    download: noFiles,
    openWith: noFiles,
  },

  opener: {
    inWebView: async (address) => location.assign(address),
    inSystemBrowser: async (address) => void window.open(address, '_blank', 'noopener'),
  },

  push: {
    init: noPush,
    registrationId: noPush,
    setAlias: noPush,
    setTags: noPush,
    deleteAlias: noPush,
    cleanTags: noPush,
    clearNotifications: noPush,
    onMessage: () => undefined,
    onNotification: () => undefined,
    onNotificationOpened: () => undefined,
  },

  hotUpdate: { confirm: noHotUpdate, fetch: noHotUpdate, install: noHotUpdate, restart: noHotUpdate },
  sim: { read: unavailable('The SIM card') },

  position: {
    current: () =>
      new Promise((resolve, reject) => {
        if (!navigator.geolocation) throw new UnavailableError('The position')
        navigator.geolocation.getCurrentPosition(
          ({ coords }) => resolve(coords),
          // The browser's own error object isn't an `Error`, so the log would not show its message.
          ({ message }) => reject(new Error(message)),
          { enableHighAccuracy: true, timeout: 5000 },
        )
      }),
  },

  appLauncher: { isInstalled: async () => false, launch: unavailable('Launching apps') },
  audio: pagePlayer,
  recorder: { open: async (onProgress) => (await import('./recorder')).openRecorder(onProgress) },
  camera: {
    take: () => choosePicture({ fromCamera: true }),
    pick: () => choosePicture(),
    resume: unavailable('Restoring a picture'),
  },

  cameraPreview: { start: noPreview, take: noPreview, stop: noPreview },
  textReader: { read: unavailable('Text recognition') },

  video: {
    record: noVideo,
    transcode: noVideo,
    compress: noVideo,
    thumbnail: noVideo,
    address: noVideo,
    play: noVideo,
  },

  weChat: { isInstalled: async () => false, pay: unavailable('Payment') },
  scanner: { scan: async (options) => (await import('./scanner')).scanCode(options) },

  voice: {
    async speak(text) {
      if (!('speechSynthesis' in globalThis)) throw new UnavailableError('A voice')
      speechSynthesis.speak(Object.assign(new SpeechSynthesisUtterance(text), { lang: 'zh-CN' }))
    },
  },
}

function unavailable(feature: string): () => Promise<never> {
  return () => Promise.reject(new UnavailableError(feature))
}
