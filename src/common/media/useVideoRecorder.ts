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
  /** Progress text while a recording is converted; otherwise undefined. */
  progress: Readonly<Ref<string | undefined>>
  obtainVideo(): Promise<void>
  /** Removes the clip from the phone. */
  discard(): void
}

const MAX_RECORDING_SECONDS = 10

/** Records one short video, lets the user choose its quality, and passes it on as a data URL. */
export function useVideoRecorder(hand: (dataUrl: string) => void): VideoRecorder {
  const clip = shallowRef<Clip>()
  const progress = ref<string>()
  const files = new Set<FileLocation>()
  let gone = false
  // If the phone terminates the app while it records, the video is lost.
  const leave = useExternalTask('recording', () => notify('视频没有保存下来，请重新拍摄'))

  async function obtainVideo(): Promise<void> {
    if (!(await mayStore())) return notify('写入权限申请失败')
    discard()
    // Show the progress already, because the phone may first have to trim the recording.
    progress.value = ''
    const recording = await leave(() => platform.video.record({ seconds: MAX_RECORDING_SECONDS })).catch(DebugLog.log)
    progress.value = undefined
    if (!recording) return
    files.add(recording)
    if (gone) return discard()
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
      if (!gone) notify('转码失败，请重新拍摄')
    } finally {
      progress.value = undefined
    }
  }

  async function convert(recording: FileLocation): Promise<void> {
    const estimate = estimateSizes(await platform.files.size(recording))
    const sizes = `高清版大小为${estimate.fine}，压缩版大小为${estimate.small}`
    const small = await askUserToChoose('选择视频大小', sizes, { yes: '压缩版', no: '高清版' })
    if (gone) return
    if (small === undefined) return discard()
    progress.value = ''
    const video = await (small ? UpCompress : UpNative)(recording, (text) => (progress.value = text))
    files.add(video)
    remove(recording)
    // Phones do not always report a file's type.
    const dataUrl = await readDataUrl(new Blob([await platform.files.read(video)], { type: 'video/mp4' }))
    const address = await platform.video.address(video)
    if (gone) return discard()
    clip.value = { address, poster: '', thumbnail: '' }
    hand(dataUrl)
    void addThumbnail(video, clip.value)
  }

  /** The video is kept even if there is no thumbnail. */
  async function addThumbnail(video: FileLocation, made: Clip): Promise<void> {
    try {
      const picture = await platform.video.thumbnail(video, 'ReportVideoThumbnail', {
        at: 0.1,
        width: 320,
        height: 480,
      })
      files.add(picture)
      const thumbnail = await readDataUrl(await platform.files.read(picture))
      const poster = await platform.video.address(picture)
      if (clip.value === made) clip.value = { ...made, poster, thumbnail }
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
    gone = true
    discard()
  })

  return { clip, progress, obtainVideo, discard }
}

/** Returns false only if the permission was refused. After an error, the recording itself shows whether it works. */
async function mayStore(): Promise<boolean> {
  if (platform.device.platform !== 'Android') return true
  try {
    return await getPermission('storageWriting')
  } catch (error) {
    DebugLog.log(error)
    return true
  }
}
