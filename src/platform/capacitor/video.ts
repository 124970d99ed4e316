import { Capacitor } from '@capacitor/core'
import type { EditOptions } from '@whiteguru/capacitor-plugin-video-editor'
import type { FilePlace, Video } from '../types'
import { mediaPlace, phoneFiles, uriOf } from './files'
import { Camera, VideoEditor } from './plugins'
import { unless } from './unless'

export const phoneVideo: Video = {
  async record({ seconds }) {
    const recorded = await Camera.recordVideo({ isPersistent: false, includeMetadata: true }).catch(
      unless('OS-PLUG-CAMR-0017'),
    )
    if (!recorded?.uri) return undefined
    const clip = mediaPlace(recorded.uri)
    // The camera app has no time limit, so longer clips are cut.
    if ((recorded.metadata?.duration ?? Infinity) <= seconds) return clip
    const short = await edit(clip, { trim: { endsAt: seconds * 1000 } }).catch(() => undefined)
    // A clip that cannot be cut cannot be converted either, and the user is told then.
    if (!short) return clip
    void phoneFiles.remove(clip).catch(() => undefined)
    return short
  },

  transcode: (clip, _name, { width, height, framesPerSecond }, onProgress) =>
    edit(clip, { transcode: { width, height, fps: framesPerSecond } }, onProgress),

  compress: (clip, onProgress) => edit(clip, {}, (fraction) => onProgress?.(fraction * 100)),

  async thumbnail(clip, _name, { at, width, height }) {
    const { file } = await VideoEditor.thumbnail({ path: await uriOf(clip), at: Math.round(at * 1000), width, height })
    return mediaPlace(file.path)
  },

  address: async (file) => Capacitor.convertFileSrc(await uriOf(file)),

  /** The phone's player needs the file itself, not the address under which the page reads it. */
  play: (address) => Camera.playVideo({ uri: address.replace(/^.*\/_capacitor_file_/, 'file://') }),
}

async function edit(
  clip: FilePlace,
  changes: Omit<EditOptions, 'path'>,
  onProgress?: (fraction: number) => void,
): Promise<FilePlace> {
  const listener = await VideoEditor.addListener('transcodeProgress', ({ progress }) => onProgress?.(progress))
  try {
    const { file } = await VideoEditor.edit({ path: await uriOf(clip), ...changes })
    return mediaPlace(file.path)
  } finally {
    void listener.remove()
  }
}
