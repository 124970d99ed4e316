import type { AppPlugin } from '@capacitor/app'
import type { AppLauncherPlugin } from '@capacitor/app-launcher'
import type { CapacitorBarcodeScannerPlugin } from '@capacitor/barcode-scanner'
import type { CameraPlugin } from '@capacitor/camera'
import { registerPlugin, type PluginListenerHandle } from '@capacitor/core'
import type { DevicePlugin } from '@capacitor/device'
import type { FileTransferPlugin } from '@capacitor/file-transfer'
import type { FilesystemPlugin } from '@capacitor/filesystem'
import type { GeolocationPlugin } from '@capacitor/geolocation'
import type { LocalNotificationsPlugin } from '@capacitor/local-notifications'
import type { SplashScreenPlugin } from '@capacitor/splash-screen'
import type { CameraPreviewPlugin } from '@capacitor-community/camera-preview'
import type { FileOpenerPlugin } from '@capacitor-community/file-opener'
import type { KeepAwakePlugin } from '@capacitor-community/keep-awake'
import type { TextToSpeechPlugin } from '@capacitor-community/text-to-speech'
import type { BadgePlugin } from '@capawesome/capacitor-badge'
import type { LiveUpdatePlugin } from '@capawesome/capacitor-live-update'
import type { CapacitorWechatPlugin } from '@capgo/capacitor-wechat'
import type { VideoEditorPlugin } from '@whiteguru/capacitor-plugin-video-editor'

/*
 * Capacitor's plugins, by their registered names. Only the types of the packages are imported, because their scripts
 * contain versions for browsers, which are never used here.
 */
export const App = registerPlugin<AppPlugin>('App')
export const AppLauncher = registerPlugin<AppLauncherPlugin>('AppLauncher')
export const Badge = registerPlugin<BadgePlugin>('Badge')
export const BarcodeScanner = registerPlugin<WithStringEnums<CapacitorBarcodeScannerPlugin>>('CapacitorBarcodeScanner')
export const Camera = registerPlugin<WithStringEnums<CameraPlugin>>('Camera')
export const CameraPreview = registerPlugin<CameraPreviewPlugin>('CameraPreview')
export const Device = registerPlugin<DevicePlugin>('Device')
export const FileOpener = registerPlugin<FileOpenerPlugin>('FileOpener')
export const Filesystem = registerPlugin<WithStringEnums<FilesystemPlugin>>('Filesystem')
export const FileTransfer = registerPlugin<FileTransferPlugin>('FileTransfer')
export const Geolocation = registerPlugin<GeolocationPlugin>('Geolocation')
export const KeepAwake = registerPlugin<KeepAwakePlugin>('KeepAwake')
export const LiveUpdate = registerPlugin<LiveUpdatePlugin>('LiveUpdate')
export const LocalNotifications = registerPlugin<LocalNotificationsPlugin>('LocalNotifications')
export const PushService = registerPlugin<PushServicePlugin>('JPush')
export const SplashScreen = registerPlugin<SplashScreenPlugin>('SplashScreen')
/** Our own plugin, in `plugins/`; iOS only. */
export const TextReader = registerPlugin<{ read(options: { picture: string }): Promise<{ lines: string[] }> }>(
  'TextReader',
)
export const TextToSpeech = registerPlugin<TextToSpeechPlugin>('TextToSpeech')
export const VideoEditor = registerPlugin<VideoEditorPlugin>('VideoEditor')
export const WeChat = registerPlugin<CapacitorWechatPlugin>('CapacitorWechat')

/**
 * Replaces the enums in a plugin's type with their string values, because the enums exist only in the package's script.
 */
type WithStringEnums<Plugin> = {
  [Method in keyof Plugin]: Plugin[Method] extends () => unknown
    ? Plugin[Method]
    : Plugin[Method] extends (options: infer Options, ...rest: infer Rest) => infer Result
      ? (options: StringEnumOptions<Options>, ...rest: Rest) => Result
      : Plugin[Method]
}
type StringEnumOptions<Option> = Option extends string
  ? `${Option}`
  : Option extends object
    ? { [Name in keyof Option]: StringEnumOptions<Option[Name]> }
    : Option

/** Based on the plugin's code for Android and iOS, because the types in its package are wrong. */
interface PushServicePlugin {
  startJPush(): Promise<void>
  /** Android only. */
  setDebugMode(options: { debugMode: boolean }): Promise<void>
  checkPermissions(): Promise<{ permission: string }>
  requestPermissions(): Promise<{ permission: string }>
  getRegistrationID(): Promise<{ registrationId: string }>
  setAlias(alias: { sequence: number; alias: string }): Promise<void>
  deleteAlias(call: { sequence: number }): Promise<void>
  /** Android only. */
  setTags(options: { tags: string[] }): Promise<void>
  /** iOS only, where it replaces all tags. */
  addTags(options: { tags: string[] }): Promise<void>
  cleanTags(): Promise<void>
  addListener(
    event: 'notificationReceived' | 'notificationOpened',
    listener: (notice: PushNotice) => void,
  ): Promise<PluginListenerHandle>
}

/** A notification or a message. `extra` contains the sender's fields and those of the push service. */
export interface PushNotice {
  title?: string
  content?: string
  rawData?: { extra?: Record<string, unknown> }
}
