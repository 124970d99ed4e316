import { Capacitor } from '@capacitor/core'
import { browserPlatform } from '../browser'
import { dispatchDeviceEvent } from '../events'
import type { Device, Platform } from '../types'
import { nativeHttpAdapter } from './nativeHttpAdapter'
import { phoneCamera, phoneCameraPreview } from './camera'
import { phoneFiles } from './files'
import { phonePermissions } from './permissions'
import * as plugins from './plugins'
import { phonePush } from './push'
import { phoneHotUpdate } from './hotUpdate'
import { ignoreErrorCode } from './ignoreErrorCode'
import { phoneVideo } from './video'

const isAndroid = Capacitor.getPlatform() === 'android'
const device: { -readonly [Name in keyof Device]: Device[Name] } = { platform: isAndroid ? 'Android' : 'iOS', id: null }

/** The app on a phone. It uses the plugins of Capacitor, or the web view where that supports a feature itself. */
export const phonePlatform: Platform = {
  device,

  async start() {
    void plugins.App.addListener('resume', () => void dispatchDeviceEvent('resume'))
    void plugins.App.addListener('backButton', () => void (dispatchDeviceEvent('backbutton') || plugins.App.exitApp()))
    const deviceId = await plugins.Device.getId().catch(() => undefined)
    device.id = deviceId?.identifier ?? null
    dispatchDeviceEvent('deviceready')
  },

  splash: { hide: () => plugins.SplashScreen.hide() },
  keepAwake: { start: () => plugins.KeepAwake.keepAwake() },
  iconBadge: { clear: () => plugins.Badge.clear(), set: (count) => plugins.Badge.set({ count }) },
  appInfo: { version: async () => (await plugins.App.getInfo()).version },
  permissions: phonePermissions,
  files: phoneFiles,
  opener: browserPlatform.opener,
  push: phonePush(isAndroid),
  hotUpdate: phoneHotUpdate,
  nativeHttpAdapter,
  sim: browserPlatform.sim,

  // Android uses the web view's position, because the plugin uses only GPS on phones up to Android 11 without Google
  // services. That usually takes longer.
  position: isAndroid
    ? browserPlatform.position
    : {
        current: async () =>
          (await plugins.Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout: 5000 })).coords,
      },

  appLauncher: {
    isInstalled: async (app) => (await plugins.AppLauncher.canOpenUrl({ url: app })).value,
    async launch(address, androidPackage) {
      const { completed } = await plugins.AppLauncher.openUrl({ url: address })
      if (!completed) throw new Error(`${androidPackage} cannot be started`)
    },
  },

  audio: browserPlatform.audio,
  recorder: browserPlatform.recorder,
  camera: phoneCamera,
  cameraPreview: phoneCameraPreview,
  textReader: { read: async (picture) => (await plugins.TextReader.read({ picture })).lines },
  video: phoneVideo,

  scanner: {
    async scan({ prompt }) {
      const result = await plugins.BarcodeScanner.scanBarcode({
        hint: 17, // any kind of code
        scanInstructions: prompt,
        scanButton: false, // iPhones refuse to scan when it is left out
        cameraDirection: 1, // back
        scanOrientation: 3, // as the phone is held
        android: { scanningLibrary: 'zxing' },
      }).catch(ignoreErrorCode('OS-PLUG-BARC-0006')) // the user has cancelled
      return result?.ScanResult
    },
  },

  weChat: {
    async isInstalled(appId) {
      await plugins.WeChat.initialize({ appId })
      return (await plugins.WeChat.isInstalled()).installed
    },
    pay: ({ partnerid, prepayid, noncestr, timestamp, sign }) =>
      plugins.WeChat.sendPaymentRequest({
        partnerId: partnerid,
        prepayId: prepayid,
        nonceStr: noncestr,
        timeStamp: timestamp,
        package: 'Sign=WXPay',
        sign,
      }),
  },

  // New texts are queued. If one interrupted another, the promise of the interrupted one would never settle.
  voice: { speak: (text) => plugins.TextToSpeech.speak({ text, lang: 'zh-CN', queueStrategy: 1 }) },
}
