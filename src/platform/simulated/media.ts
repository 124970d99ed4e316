import type { Camera, FileLocation, Video } from '../types'
import type { PhoneState } from './phone'

/** A drawing of a truck. Its colored background reaches the edges, so that you can see where a screen crops it. */
export const samplePicture = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" width="1600" height="1200" viewBox="0 0 16 12">
    <path fill="#9fc3e6" d="M0 0h16v12H0z"/><path fill="#6b7a88" d="M0 8h16v4H0z"/>
    <path fill="#d9822b" d="M3 4h6v4H3z"/><path fill="#2f4858" d="M9.5 5H12l1.5 1.5V8h-4z"/>
    <circle cx="5" cy="8.4" r=".9"/><circle cx="11.5" cy="8.4" r=".9"/>
  </svg>`,
)}`

export const sampleClip = new File(['simulated clip'], 'clip.mp4', { type: 'video/mp4' })

const PICTURE_KEY = 'simulatedPicture'

export function memoryCamera(state: PhoneState): Camera {
  return {
    async take() {
      if (state.killsApp) sessionStorage.setItem(PICTURE_KEY, state.picture ?? '')
      await leaveApp(state)
      return state.picture ?? undefined
    },
    async pick() {
      await leaveApp(state)
      return state.picture ?? undefined
    },
    async resume() {
      const picture = sessionStorage.getItem(PICTURE_KEY)
      sessionStorage.removeItem(PICTURE_KEY)
      if (picture === null) throw new Error('No picture was taken')
      return picture || undefined
    },
  }
}

/** Simulates that the user switches to the camera app. With `killsApp`, our app is stopped meanwhile, and restarts. */
async function leaveApp({ killsApp }: PhoneState): Promise<void> {
  if (!killsApp) return
  location.reload()
  await new Promise(() => undefined)
}

/** Clips are copied instead of converted, so that tests can recognise their content. */
export function memoryVideo(state: PhoneState): Video {
  const { files } = state

  function contentOf({ directory, path }: FileLocation): Blob {
    const content = files.get(`${directory}/${path}`)
    if (!content) throw new Error(`There is no recording ${path}`)
    return content
  }

  function save(name: string, content: Blob): FileLocation {
    files.set(`media/${name}`, content)
    return { directory: 'media', path: name }
  }

  async function convert(
    clip: FileLocation,
    name: string,
    onProgress?: (fraction: number) => void,
  ): Promise<FileLocation> {
    for (const fraction of [1 / 3, 2 / 3, 1]) {
      if (state.transcodingTime) await new Promise((resolve) => setTimeout(resolve, state.transcodingTime / 3))
      onProgress?.(fraction)
    }
    return save(`${name}.mp4`, contentOf(clip))
  }

  return {
    async record() {
      await leaveApp(state)
      return state.clip ? save(state.clip.name, state.clip) : undefined
    },
    transcode: (clip, name, _format, onProgress) => convert(clip, name, onProgress),
    compress: (clip, onProgress) =>
      convert(clip, `${clip.path}.compressed`, (fraction) => onProgress?.(fraction * 100)),
    async thumbnail(clip, name) {
      contentOf(clip)
      return save(`${name}.jpg`, await (await fetch(samplePicture)).blob())
    },
    address: async (file) => URL.createObjectURL(contentOf(file)),
    play: async () => undefined,
  }
}
