import type { AxiosAdapter } from 'axios'

/**
 * What the client asks of the device it runs on. Nothing here is used before "deviceready" has come.
 * An ability that the device lacks rejects with `Unavailable`.
 */
export interface Platform {
  device: Device
  /** Makes the device ready and from then on reports its events to `deviceEvents`. */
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
  /** Asks outside services, which need not admit the client's pages then; missing where only the page can ask. */
  nativeHttpAdapter?: AxiosAdapter
  sim: { read(): Promise<Record<string, unknown>> }
  /** One exact reading, or a rejection after 5 seconds. */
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
  /** Says a Chinese text aloud in the device's own voice. */
  voice: { speak(text: string): Promise<void> }
}

export type PlatformName = 'Android' | 'iOS' | 'browser'

export interface Device {
  readonly platform: PlatformName
  readonly id: string | null
}

/**
 * Whoever handles "backbutton" calls `preventDefault()` on it: a press that nobody handles leaves the app.
 */
export type DeviceEvent = 'deviceready' | 'resume' | 'backbutton' | 'chcp_updateInstalled'

export type Permission = 'storageWriting' | 'phoneState' | 'camera' | 'microphone'

/** Both return whether the permission is granted. */
export interface Permissions {
  check(permission: Permission): Promise<boolean>
  request(permission: Permission): Promise<boolean>
}

/**
 * A file or folder; the path has no leading slash, and an empty one is the directory itself. Recordings and what
 * is made of them lie in "media", under whatever path the phone gives them.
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
  /** Makes the folder and those above it where they are missing. */
  createFolder(folder: FileLocation): Promise<void>
  exists(place: FileLocation): Promise<boolean>
  size(file: FileLocation): Promise<number>
  read(file: FileLocation): Promise<Blob>
  /** Removes a folder with everything in it. */
  remove(place: FileLocation): Promise<void>
  /** Overwrites the file; a transfer that fails leaves the part that had arrived. */
  download(address: string, file: FileLocation, options?: DownloadOptions): Promise<void>
  /** Lets the user open the file with an app for its type. */
  openWith(file: FileLocation, mimeType: string): Promise<void>
}

export interface DownloadOptions {
  /** Called with the part that has arrived, from 0 to 1, if the full size is known. */
  onProgress?: (fraction: number) => void
}

export interface Opener {
  /** Leaves the client and opens the address in its place. */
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

/** The sequence number ties an answer to its call. */
export interface Push {
  init(options: { debug: boolean }): Promise<void>
  registrationId(): Promise<string>
  setAlias(alias: { sequence: number; alias: string }): Promise<void>
  setTags(tags: { sequence: number; tags: string[] }): Promise<void>
  /** Removes the alias that the device holds, whatever it is. */
  deleteAlias(call: { sequence: number }): Promise<void>
  cleanTags(call: { sequence: number }): Promise<void>
  /** Removes the client's notices from the phone's screen. */
  clearNotifications(): Promise<void>
  /** Each of these keeps a single handler: a new one replaces the last. */
  onMessage(handler: (message: PushMessage) => void): void
  onNotification(handler: (notification: PushNotification) => void): void
  onNotificationOpened(handler: (notification: PushNotification) => void): void
}

/** Loading and installing reject with a `HotUpdateError`. */
export interface HotUpdate {
  /** Tells the phone that these screens work; otherwise it soon returns to those of its package. */
  confirm(): Promise<void>
  /**
   * Fetches the configuration file and the screen bundle that it names; `checkUpdateSource` must admit the address of
   * both. Resolves to false when the present screens are the newest.
   */
  fetch(configurationAddress: string): Promise<boolean>
  /** From the next start on, the fetched screens take the place of the present ones. */
  install(): Promise<void>
  /** Starts the client anew at once, which ends whatever is under way. */
  restart(): Promise<void>
}

export interface Position {
  latitude: number
  longitude: number
  accuracy: number
}

export interface AppLauncher {
  /** An app is known by its package name on Android and by its URL scheme on iOS. */
  isInstalled(app: string): Promise<boolean>
  /** Opens the app that handles the address; rejects when there is none. */
  launch(address: string, androidPackage: string): Promise<void>
}

/** The page's one player. */
export interface Audio {
  /** Called during a touch, it lets later sounds play without one. */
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

/** Holds one recording. The microphone is on only while it runs. */
export interface AudioRecorder {
  /** Lets the user allow the microphone; rejects when he does not. */
  allow(): Promise<void>
  start(): Promise<void>
  stop(): Promise<void>
  play(): Promise<void>
  /** Ends whatever is running or about to start. */
  close(): void
}

/** Pictures as JPEG data URLs or bare base64 text, upright and in full quality; undefined when the user backs out. */
export interface Camera {
  take(): Promise<string | undefined>
  /** Lets the user choose one of the pictures that the device holds. */
  pick(): Promise<string | undefined>
  /** The picture of a `take` during which the phone ended the client; rejects when it is lost. */
  resume(): Promise<string | undefined>
}

/** The camera's live picture, drawn over the page in points of the screen. */
export interface CameraPreview {
  /** Resolves once the picture can be seen. */
  start(place: { x: number; y: number; width: number; height: number }, camera: 'front' | 'back'): Promise<void>
  /** A JPEG as a data URL or bare base64 text; quality goes up to 100. */
  take(options: { quality: number }): Promise<string>
  stop(): Promise<void>
}

/** The device's own text recognition. */
export interface TextReader {
  /** Reads the lines of text in a JPEG, given as bare base64 text. */
  read(picture: string): Promise<string[]>
}

export interface VideoFormat {
  /** The frame into which the picture is fitted in proportion. */
  width: number
  height: number
  /** Bits a second. */
  bitRate: number
  framesPerSecond: number
}

/** Recordings are files of the phone; each step makes a new one and keeps the one before. */
export interface Video {
  /** Records one clip of at most this length; undefined when the user backs out. */
  record(options: { seconds: number }): Promise<FileLocation | undefined>
  /** Writes an MP4 with stereo sound under a new name; progress runs from 0 to 1. */
  transcode(
    clip: FileLocation,
    name: string,
    format: VideoFormat,
    onProgress?: (fraction: number) => void,
  ): Promise<FileLocation>
  /** Writes an MP4 as small as the phone's own compressor can make it; progress is a percentage. */
  compress(clip: FileLocation, onProgress?: (percent: number) => void): Promise<FileLocation>
  /** A JPEG of the clip's picture at the given second. */
  thumbnail(clip: FileLocation, name: string, options: ThumbnailOptions): Promise<FileLocation>
  /** The address under which the page and the phone's own player find the file. */
  address(file: FileLocation): Promise<string>
  /** Opens the phone's own player over everything, the poster on white, until the user closes it. */
  play(address: string, options: { poster: string }): Promise<void>
}

export interface ThumbnailOptions {
  at: number
  width: number
  height: number
}

export interface Scanner {
  /** Resolves to the text of the first code in sight, or to undefined when the user backs out. He has a torch. */
  scan(options: { prompt: string }): Promise<string | undefined>
}

/** The payment app beside the client. */
export interface WeChat {
  /** The payment app knows us by this id. */
  isInstalled(appId: string): Promise<boolean>
  /** Resolves when the user has paid; rejects when he has not. */
  pay(request: PaymentRequest): Promise<void>
}

export interface PaymentRequest {
  partnerid: string
  prepayid: string
  noncestr: string
  /** Seconds. */
  timestamp: string
  sign: string
}
