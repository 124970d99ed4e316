import { platform, type FileLocation, type VideoFormat } from '@/platform'
import { readInstalledVersion } from '@/platform/readInstalledVersion'
import { showAlert } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { isDevMode } from '@/util/devMode'
import { compare } from '@/util/versions'

type ProgressListener = (text: string) => void

const SMALL_FORMAT: VideoFormat = { width: 640, height: 640, bitRate: 1_000_000, framesPerSecond: 40 }
const HIGH_QUALITY_FORMAT: VideoFormat = { width: 1024, height: 768, bitRate: 24_000_000, framesPerSecond: 60 }

/** Converts a recording to a high-quality MP4. On iPhones, app versions with a compressor do this in two steps. */
export async function UpNative(recording: FileLocation, onProgress: ProgressListener): Promise<FileLocation> {
  const isAndroid = platform.device.platform === 'Android'
  if (!(await hasCompressor())) {
    const format = isAndroid
      ? { ...HIGH_QUALITY_FORMAT, bitRate: 20_000_000 }
      : { ...HIGH_QUALITY_FORMAT, width: 640, height: 640 }
    return transcode(recording, format, (percent) => onProgress(`已完成${percent}%`))
  }
  if (isAndroid) return compress(recording, onProgress)
  const intermediate = await transcode(recording, HIGH_QUALITY_FORMAT)
  try {
    return await compress(intermediate)
  } finally {
    await platform.files.remove(intermediate).catch(DebugLog.log)
  }
}

/** Converts a recording to a small MP4. If that fails on Android, uses the compressor, if there is one. */
export async function UpCompress(recording: FileLocation, onProgress: ProgressListener): Promise<FileLocation> {
  try {
    return await transcode(recording, SMALL_FORMAT, (percent) => onProgress(`进度${percent}%`))
  } catch (error) {
    if (isDevMode()) showAlert({ title: `videoTranscodeError, err: ${String(error)}` })
    if (platform.device.platform === 'Android' && (await hasCompressor())) return compress(recording, onProgress)
    throw error
  }
}

/** Returns the estimated file sizes of both versions of a recording. */
export function estimateSizes(bytes: number): { highQuality: string; small: string } {
  // On Android, the high-quality version has about 1/7.5 of the recording's size, and the small one 1/40. On iPhones,
  // both are 4.3 times as large.
  const megabytes = (bytes / 1024 / 1024) * (platform.device.platform === 'iOS' ? 4.3 : 1)
  return { highQuality: `${(megabytes / 7.5).toFixed(2)}MB`, small: `${(megabytes / 40).toFixed(2)}MB` }
}

/** App versions before 0.1.7 have no compressor. */
async function hasCompressor(): Promise<boolean> {
  return !compare('0.1.7', await readInstalledVersion())
}

function transcode(
  clip: FileLocation,
  format: VideoFormat,
  onProgress?: (percent: number) => void,
): Promise<FileLocation> {
  const name = `ReportVideo${Math.random().toString(36).slice(2)}`
  return platform.video.transcode(clip, name, format, (fraction) =>
    onProgress?.(Math.min(100, Math.floor(fraction * 100))),
  )
}

async function compress(clip: FileLocation, onProgress?: ProgressListener): Promise<FileLocation> {
  try {
    return await platform.video.compress(clip, (percent) => onProgress?.(`已完成${String(percent).slice(0, 5)}%`))
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error)
    showAlert({ title: '转码失败', message, kind: 'error', closesAfter: 1500 })
    throw error
  }
}
