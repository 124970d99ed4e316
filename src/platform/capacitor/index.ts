import { Capacitor } from '@capacitor/core'
import { browserPlatform } from '../browser'
import { dispatchDeviceEvent } from '../events'
import type { Device, Platform } from '../types'
import { nativeHttpAdapter } from './nativeHttpAdapter'
import { phoneCamera, phoneCameraPreview } from './camera'
import { phoneFiles } from './files'
import { phonePermissions } from './permissions'
import * as shell from './plugins'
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
    void shell.App.addListener('resume', () => void dispatchDeviceEvent('resume'))
    void shell.App.addListener('backButton', () => void (dispatchDeviceEvent('backbutton') || shell.App.exitApp()))
    const known = await shell.Device.getId().catch(() => undefined)
    device.id = known?.identifier ?? null
    dispatchDeviceEvent('deviceready')
  },

  splash: { hide: () => shell.SplashScreen.hide() },
  keepAwake: { start: () => shell.KeepAwake.keepAwake() },
  iconBadge: { clear: () => shell.Badge.clear(), set: (count) => shell.Badge.set({ count }) },
  appInfo: { version: async () => (await shell.App.getInfo()).version },
  permissions: phonePermissions,
  files: phoneFiles,
  opener: browserPlatform.opener,
  push: phonePush(isAndroid),
  hotUpdate: phoneHotUpdate,
  nativeHttpAdapter,
  sim: browserPlatform.sim,

  // On phones up to Android 11 without Google services, the plugin uses only GPS, which usually takes longer.
  position: isAndroid
    ? browserPlatform.position
    : {
        current: async () =>
          (await shell.Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout: 5000 })).coords,
      },

  appLauncher: {
    isInstalled: async (app) => (await shell.AppLauncher.canOpenUrl({ url: app })).value,
    async launch(address, androidPackage) {
      const { completed } = await shell.AppLauncher.openUrl({ url: address })
      if (!completed) throw new Error(`${androidPackage} cannot be started`)
    },
  },

  audio: browserPlatform.audio,
  recorder: browserPlatform.recorder,
  camera: phoneCamera,
  cameraPreview: phoneCameraPreview,
  textReader: { read: async (picture) => (await shell.TextReader.read({ picture })).lines },
  video: phoneVideo,

  scanner: {
    async scan({ prompt }) {
      const found = await shell.BarcodeScanner.scanBarcode({
        hint: 17, // any kind of code
        scanInstructions: prompt,
        scanButton: false, // iPhones refuse to scan when it is left out
        cameraDirection: 1, // back
        scanOrientation: 3, // as the phone is held
        android: { scanningLibrary: 'zxing' },
      }).catch(ignoreErrorCode('OS-PLUG-BARC-0006'))
      return found?.ScanResult
    },
  },

  weChat: {
    async isInstalled(appId) {
      await shell.WeChat.initialize({ appId })
      return (await shell.WeChat.isInstalled()).installed
    },
    pay: ({ partnerid, prepayid, noncestr, timestamp, sign }) =>
      shell.WeChat.sendPaymentRequest({
        partnerId: partnerid,
        prepayId: prepayid,
        nonceStr: noncestr,
        timeStamp: timestamp,
        package: 'Sign=WXPay',
        sign,
      }),
  },

  // New texts are queued. If one interrupted another, the promise of the interrupted one would never settle.
  voice: { speak: (text) => shell.TextToSpeech.speak({ text, lang: 'zh-CN', queueStrategy: 1 }) },
}
