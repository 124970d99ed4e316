import { Capacitor } from '@capacitor/core'
import type { EditOptions } from '@whiteguru/capacitor-plugin-video-editor'
import type { FileLocation, Video } from '../types'
import { toMediaLocation, phoneFiles, uriOf } from './files'
import { Camera, VideoEditor } from './plugins'
import { ignoreErrorCode } from './ignoreErrorCode'

export const phoneVideo: Video = {
  async record({ seconds }) {
    // The plugin rejects with this code if the user cancels the recording.
    const recorded = await Camera.recordVideo({ isPersistent: false, includeMetadata: true }).catch(
      ignoreErrorCode('OS-PLUG-CAMR-0017'),
    )
    if (!recorded?.uri) return undefined
    const clip = toMediaLocation(recorded.uri)
    // The camera app has no time limit, so longer clips are cut.
    if ((recorded.metadata?.duration ?? Infinity) <= seconds) return clip
    const trimmed = await edit(clip, { trim: { endsAt: seconds * 1000 } }).catch(() => undefined)
    // If the clip can't be cut, converting it will fail too, and the user sees an error then.
    if (!trimmed) return clip
    void phoneFiles.remove(clip).catch(() => undefined)
    return trimmed
  },

  // The plugin itself chooses the name and the bit rate.
  transcode: (clip, _name, { width, height, framesPerSecond }, onProgress) =>
    edit(clip, { transcode: { width, height, fps: framesPerSecond } }, onProgress),

  compress: (clip, onProgress) => edit(clip, {}, (fraction) => onProgress?.(fraction * 100)),

  async thumbnail(clip, _name, { at, width, height }) {
    const { file } = await VideoEditor.thumbnail({ path: await uriOf(clip), at: Math.round(at * 1000), width, height })
    return toMediaLocation(file.path)
  },

  address: async (file) => Capacitor.convertFileSrc(await uriOf(file)),

  /** The phone's player needs the path of the file, not the URL that the page uses. */
  play: (address) => Camera.playVideo({ uri: address.replace(/^.*\/_capacitor_file_/, 'file://') }),
}

async function edit(
  clip: FileLocation,
  changes: Omit<EditOptions, 'path'>,
  onProgress?: (fraction: number) => void,
): Promise<FileLocation> {
  const listener = await VideoEditor.addListener('transcodeProgress', ({ progress }) => onProgress?.(progress))
  try {
    const { file } = await VideoEditor.edit({ path: await uriOf(clip), ...changes })
    return toMediaLocation(file.path)
  } finally {
    void listener.remove()
  }
}
