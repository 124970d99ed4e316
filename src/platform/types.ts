import type { AxiosAdapter } from 'axios'

/**
 * The features of the device that the app uses. Use them only after the event "deviceready". Features that the device
 * doesn't have reject with an `UnavailableError`.
 */
export interface Platform {
  device: Device
  /** Prepares the device, and from then on dispatches its events on `deviceEvents`. */
  start(): Promise<void>
  splash: { hide(): Promise<void> }
  keepAwake: { start(): Promise<void> }
  iconBadge: { clear(): Promise<void>; set(count: number): Promise<void> }
  /** The installed package's version, such as "0.1.17"; empty in a browser, which has no package. */
  appInfo: { version(): Promise<string> }
  permissions: Permissions
  files: Files
  opener: Opener
  push: Push
  hotUpdate: HotUpdate
  /**
   * Sends requests to external services that don't allow cross-origin requests. Undefined if only the page can send
   * requests.
   */
  nativeHttpAdapter?: AxiosAdapter
  /** Reads the data of the SIM card. Only the simulated phone supports this. */
  sim: { read(): Promise<Record<string, unknown>> }
  /** Resolves to one exact position, or rejects after 5 seconds. */
  position: { current(): Promise<Position> }
  appLauncher: AppLauncher
  audio: Audio
  recorder: Recorder
  camera: Camera
  cameraPreview: CameraPreview
  textReader: TextReader
  video: Video
  scanner: Scanner
  weChat: WeChat
  /** Speaks a Chinese text with the device's own voice. */
  voice: { speak(text: string): Promise<void> }
}

export type PlatformName = 'Android' | 'iOS' | 'browser'

export interface Device {
  readonly platform: PlatformName
  readonly id: string | null
}

/** Listeners that handle "backbutton" must call `preventDefault()`. Otherwise the app closes. */
export type DeviceEvent = 'deviceready' | 'resume' | 'backbutton' | 'chcp_updateInstalled'

export type Permission = 'storageWriting' | 'phoneState' | 'camera' | 'microphone'

/** Both methods return whether the permission is granted. */
export interface Permissions {
  check(permission: Permission): Promise<boolean>
  request(permission: Permission): Promise<boolean>
}

/**
 * A file or folder. The path has no leading slash, and an empty path is the directory itself. Recordings and files made
 * from them are in "media", with a path that the phone chooses.
 */
export interface FileLocation {
  directory: 'externalData' | 'cache' | 'documents' | 'media'
  path: string
}

export interface FileEntry extends FileLocation {
  name: string
  isFolder: boolean
}

export interface Files {
  list(folder: FileLocation): Promise<FileEntry[]>
  /** Creates the folder and any missing parent folders. */
  createFolder(folder: FileLocation): Promise<void>
  exists(place: FileLocation): Promise<boolean>
  size(file: FileLocation): Promise<number>
  read(file: FileLocation): Promise<Blob>
  /** Removes a file, or a folder with everything in it. */
  remove(place: FileLocation): Promise<void>
  /** Overwrites the file. A failed download leaves an incomplete file. */
  download(address: string, file: FileLocation, options?: DownloadOptions): Promise<void>
  /** Lets the user open the file with an app for its type. */
  openWith(file: FileLocation, mimeType: string): Promise<void>
}

export interface DownloadOptions {
  /** Called with the downloaded fraction, from 0 to 1, if the total size is known. */
  onProgress?: (fraction: number) => void
}

export interface Opener {
  /** Opens the address in place of the app. */
  inWebView(address: string): Promise<void>
  inSystemBrowser(address: string): Promise<void>
}

export interface PushMessage {
  message: string
  extras?: Record<string, unknown>
}

export interface PushNotification {
  title?: string
  content?: string
  extras?: Record<string, unknown>
}

/** The number `sequence` identifies the call to which a response of the push service belongs. */
export interface Push {
  init(options: { debug: boolean }): Promise<void>
  registrationId(): Promise<string>
  setAlias(alias: { sequence: number; alias: string }): Promise<void>
  setTags(tags: { sequence: number; tags: string[] }): Promise<void>
  /** Removes the device's current alias. */
  deleteAlias(call: { sequence: number }): Promise<void>
  cleanTags(call: { sequence: number }): Promise<void>
  /** Removes the app's notifications from the phone's screen. */
  clearNotifications(): Promise<void>
  /** The three `on…` methods each keep only one handler. A new handler replaces the previous one. */
  onMessage(handler: (message: PushMessage) => void): void
  onNotification(handler: (notification: PushNotification) => void): void
  onNotificationOpened(handler: (notification: PushNotification) => void): void
}

/** `fetch` rejects with a `HotUpdateError` if the new screens can't be loaded. */
export interface HotUpdate {
  /**
   * Confirms that the current screens work. Without this call, the phone soon returns to the screens of the installed
   * package.
   */
  confirm(): Promise<void>
  /**
   * Downloads the configuration file and the screens that it names. Check the address of the configuration with
   * `checkUpdateSource` first. Resolves to false if there are no new screens.
   */
  fetch(configurationAddress: string): Promise<boolean>
  /** Makes the app use the downloaded screens from the next start on. */
  install(): Promise<void>
  /** Restarts the app at once, which aborts everything that is running. */
  restart(): Promise<void>
}

export interface Position {
  latitude: number
  longitude: number
  accuracy: number
}

export interface AppLauncher {
  /** Expects a package name on Android and a URL scheme on iOS. */
  isInstalled(app: string): Promise<boolean>
  /** Opens the app that handles the address. Rejects if there is none. */
  launch(address: string, androidPackage: string): Promise<void>
}

/** Plays one sound at a time. */
export interface Audio {
  /** Must be called during a touch. After that, sounds can play at any time. */
  unlock(): Promise<void>
  /** Resolves when the sound starts. */
  play(sound: Blob, options: { volume: number }): Promise<void>
}

export interface Recorder {
  /** `onProgress` is called while a recording runs. */
  open(onProgress: (progress: RecordingProgress) => void): Promise<AudioRecorder>
}

export interface RecordingProgress {
  seconds: number
  bytes: number
  /** A percentage. */
  volume: number
}

/** Records sound, and plays the recording. The microphone is on only during the recording. */
export interface AudioRecorder {
  /** Asks the user for access to the microphone. Rejects if they refuse. */
  requestAccess(): Promise<void>
  start(): Promise<void>
  stop(): Promise<void>
  play(): Promise<void>
  /** Stops recording and playback, and cancels a recording that is about to start. */
  close(): void
}

/**
 * Returns pictures as data URLs, upright and in full quality, or undefined if the user cancels. Older browsers don't
 * report that the user has cancelled: the promise then stays pending.
 */
export interface Camera {
  take(): Promise<string | undefined>
  /** Lets the user choose a picture that is stored on the device. */
  pick(): Promise<string | undefined>
  /**
   * Returns the picture that the user took while the phone had stopped the app. Call it after the restart, in place of
   * `take`. Rejects if the picture is lost.
   */
  resume(): Promise<string | undefined>
}

/** The camera's live preview. It's drawn over the page, and its position is in CSS pixels. */
export interface CameraPreview {
  /** Resolves when the preview is visible. */
  start(place: { x: number; y: number; width: number; height: number }, camera: 'front' | 'back'): Promise<void>
  /** Returns a JPEG as a data URL or plain base64 text. The highest quality is 100. */
  take(options: { quality: number }): Promise<string>
  stop(): Promise<void>
}

/** The device's own text recognition. */
export interface TextReader {
  /** Reads the lines of text in a JPEG, which is passed as plain base64 text. */
  read(picture: string): Promise<string[]>
}

export interface VideoFormat {
  /** The maximum width and height. The picture keeps its proportions. */
  width: number
  height: number
  /** Bits per second. */
  bitRate: number
  framesPerSecond: number
}

/** Recordings are files on the phone. Conversions and thumbnails are new files, and the original is kept. */
export interface Video {
  /** Records one clip of at most this length. Resolves to undefined if the user cancels. */
  record(options: { seconds: number }): Promise<FileLocation | undefined>
  /** Creates an MP4 in this format. `onProgress` gets a number from 0 to 1. */
  transcode(
    clip: FileLocation,
    name: string,
    format: VideoFormat,
    onProgress?: (fraction: number) => void,
  ): Promise<FileLocation>
  /** Creates a smaller MP4 in the phone's default format. `onProgress` gets a percentage. */
  compress(clip: FileLocation, onProgress?: (percent: number) => void): Promise<FileLocation>
  /** Creates a JPEG of the clip's picture at the given second. */
  thumbnail(clip: FileLocation, name: string, options: ThumbnailOptions): Promise<FileLocation>
  /** Returns the URL of the file for the page and for the phone's own player. */
  address(file: FileLocation): Promise<string>
  /**
   * Plays the video full screen in the phone's own player until the user closes it. `poster` is the URL of a picture
   * that the player may show, on a white background, until the video starts.
   */
  play(address: string, options: { poster: string }): Promise<void>
}

export interface ThumbnailOptions {
  /** Position in the clip, in seconds. */
  at: number
  width: number
  height: number
}

export interface Scanner {
  /**
   * Resolves to the text of the first code that it detects, or to undefined if the user cancels. The user can turn on a
   * light.
   */
  scan(options: { prompt: string }): Promise<string | undefined>
}

/** The payment app on the phone. */
export interface WeChat {
  /** `appId` identifies our app to the payment app. */
  isInstalled(appId: string): Promise<boolean>
  /** Resolves if the user has paid, and otherwise rejects. */
  pay(request: PaymentRequest): Promise<void>
}

export interface PaymentRequest {
  partnerid: string
  prepayid: string
  noncestr: string
  /** Unix time in seconds. */
  timestamp: string
  sign: string
}
