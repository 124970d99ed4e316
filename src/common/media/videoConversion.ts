import { platform, type FilePlace, type VideoFormat } from '@/platform'
import { showAlert } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { isDevMode } from '@/util/devMode'
import { LocalStore } from '@/util/localStore'
import { compare } from '@/util/versions'

type TellProgress = (text: string) => void

/** Apps have a compressor from this version on. */
const COMPRESSOR_VERSION = '0.1.7'

const formats = {
  small: { width: 640, height: 640, bitRate: 1_000_000, framesPerSecond: 40 },
  fineAndroid: { width: 1024, height: 768, bitRate: 20_000_000, framesPerSecond: 60 },
  fineIPhone: { width: 640, height: 640, bitRate: 24_000_000, framesPerSecond: 60 },
  beforeCompressor: { width: 1024, height: 768, bitRate: 24_000_000, framesPerSecond: 60 },
} satisfies Record<string, VideoFormat>

/** Converts a recording to the high-quality MP4. */
export async function UpNative(recording: FilePlace, tell: TellProgress): Promise<FilePlace> {
  const compresses = await hasCompressor()
  if (platform.device.platform === 'Android') {
    return compresses ? compress(recording, tell) : transcode(recording, formats.fineAndroid, showDone(tell))
  }
  if (!compresses) return transcode(recording, formats.fineIPhone, showDone(tell))
  const between = await transcode(recording, formats.beforeCompressor)
  try {
    return await compress(between)
  } finally {
    await platform.files.remove(between).catch(DebugLog.log)
  }
}

/** Converts a recording to the small MP4; if that fails, the compressor takes over where there is one. */
export async function UpCompress(recording: FilePlace, tell: TellProgress): Promise<FilePlace> {
  try {
    return await transcode(recording, formats.small, (percent) => tell(`进度${percent}%`))
  } catch (error) {
    if (isDevMode()) showAlert({ title: `videoTranscodeError, err: ${String(error)}` })
    if (platform.device.platform === 'Android' && (await hasCompressor())) return compress(recording, tell)
    throw error
  }
}

/** Estimated sizes of both versions of a recording. */
export function estimateSizes(bytes: number): { fine: string; small: string } {
  // An iPhone's recording grows when it is converted.
  const megabytes = (bytes / 1024 / 1024) * (platform.device.platform === 'iOS' ? 4.3 : 1)
  return { fine: `${(megabytes / 7.5).toFixed(2)}MB`, small: `${(megabytes / 40).toFixed(2)}MB` }
}

async function hasCompressor(): Promise<boolean> {
  const version = await platform.appInfo.version()
  if (platform.device.platform === 'iOS') LocalStore.set('AppVersion', version)
  return !compare(COMPRESSOR_VERSION, version)
}

function transcode(clip: FilePlace, format: VideoFormat, show?: (percent: number) => void): Promise<FilePlace> {
  const name = `ReportVideo${Math.random().toString(36).slice(2)}`
  return platform.video.transcode(clip, name, format, (part) => show?.(Math.min(100, Math.floor(part * 100))))
}

async function compress(clip: FilePlace, tell?: TellProgress): Promise<FilePlace> {
  try {
    return await platform.video.compress(clip, (percent) => tell?.(`已完成${String(percent).slice(0, 5)}%`))
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error)
    showAlert({ title: '转码失败', message, kind: 'error', closesAfter: 1500 })
    throw error
  }
}

function showDone(tell: TellProgress) {
  return (percent: number) => tell(`已完成${percent}%`)
}
