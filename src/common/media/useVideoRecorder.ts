import { onScopeDispose, ref, shallowRef, type Ref, type ShallowRef } from 'vue'
import { useExternalTask } from '@/app/useExternalTask'
import { platform, type FileLocation } from '@/platform'
import { getPermission } from '@/platform/permission'
import { notify } from '@/store/notify'
import { askUserToChoose, showAlert } from '@/ui/alert'
import { readDataUrl } from '@/util/dataUrl'
import { DebugLog } from '@/util/debugLog'
import { estimateSizes, UpCompress, UpNative } from './videoConversion'

/** A finished recording. It is deleted from the phone when the page closes. */
interface Clip {
  address: string
  /** Both are empty until the thumbnail has been created. */
  poster: string
  thumbnail: string
}

interface VideoRecorder {
  clip: Readonly<ShallowRef<Clip | undefined>>
  /** Progress text while a video is being recorded or converted; otherwise undefined. */
  progress: Readonly<Ref<string | undefined>>
  /** Records a video and converts it. */
  obtainVideo(): Promise<void>
  /** Removes the clip from the phone. */
  discard(): void
}

const MAX_RECORDING_SECONDS = 10

/** Records a short video, lets the user choose its quality, and passes it to `onVideo` as a data URL. */
export function useVideoRecorder(onVideo: (dataUrl: string) => void): VideoRecorder {
  const clip = shallowRef<Clip>()
  const progress = ref<string>()
  const files = new Set<FileLocation>()
  let hasLeft = false
  // If the phone terminates the app while it records, the video is lost.
  const runExternalTask = useExternalTask('recording', () => notify('视频没有保存下来，请重新拍摄'))

  async function obtainVideo(): Promise<void> {
    if (!(await canStoreFiles())) return notify('写入权限申请失败')
    discard()
    // Show the progress dialog already, because after the recording the phone may need time to trim it.
    progress.value = ''
    const recording = await runExternalTask(() => platform.video.record({ seconds: MAX_RECORDING_SECONDS })).catch(
      DebugLog.log,
    )
    progress.value = undefined
    if (!recording) return
    files.add(recording)
    if (hasLeft) return discard()
    // Some phones create an AVI file if the recording was too short. It cannot be converted.
    if (recording.path.includes('avi')) {
      discard()
      return showAlert({ title: '拍摄失败', message: '拍摄时间过短', kind: 'error', closesAfter: 1500 })
    }
    try {
      await convert(recording)
    } catch (error) {
      DebugLog.log(error)
      discard()
      if (!hasLeft) notify('转码失败，请重新拍摄')
    } finally {
      progress.value = undefined
    }
  }

  async function convert(recording: FileLocation): Promise<void> {
    const estimate = estimateSizes(await platform.files.size(recording))
    const sizes = `高清版大小为${estimate.highQuality}，压缩版大小为${estimate.small}`
    const small = await askUserToChoose('选择视频大小', sizes, { yes: '压缩版', no: '高清版' })
    if (hasLeft) return
    if (small === undefined) return discard()
    progress.value = ''
    const video = await (small ? UpCompress : UpNative)(recording, (text) => (progress.value = text))
    files.add(video)
    remove(recording)
    // Phones do not always report a file's type.
    const dataUrl = await readDataUrl(new Blob([await platform.files.read(video)], { type: 'video/mp4' }))
    const address = await platform.video.address(video)
    if (hasLeft) return discard()
    clip.value = { address, poster: '', thumbnail: '' }
    onVideo(dataUrl)
    void addThumbnail(video, clip.value)
  }

  /** Adds a thumbnail to the clip. If that fails, the clip stays without one. */
  async function addThumbnail(video: FileLocation, newClip: Clip): Promise<void> {
    try {
      const picture = await platform.video.thumbnail(video, 'ReportVideoThumbnail', {
        at: 0.1,
        width: 320,
        height: 480,
      })
      files.add(picture)
      const thumbnail = await readDataUrl(await platform.files.read(picture))
      const poster = await platform.video.address(picture)
      if (clip.value === newClip) clip.value = { ...newClip, poster, thumbnail }
      else remove(picture)
    } catch (error) {
      DebugLog.log(error)
    }
  }

  function discard(): void {
    files.forEach(remove)
    clip.value = undefined
  }

  function remove(file: FileLocation): void {
    files.delete(file)
    platform.files.remove(file).catch(DebugLog.log)
  }

  onScopeDispose(() => {
    hasLeft = true
    discard()
  })

  return { clip, progress, obtainVideo, discard }
}

/** Returns false only if the user has refused the permission. After an error, recording is tried anyway. */
async function canStoreFiles(): Promise<boolean> {
  if (platform.device.platform !== 'Android') return true
  try {
    return await getPermission('storageWriting')
  } catch (error) {
    DebugLog.log(error)
    return true
  }
}
