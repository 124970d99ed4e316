import type { RestoredListenerEvent } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { readDataUrl } from '@/util/dataUrl'
import type { Camera as Pictures, CameraPreview as Preview } from '../types'
import { readFile } from './files'
import { App, Camera, CameraPreview } from './plugins'
import { ignoreErrorCode } from './ignoreErrorCode'

export const phoneCamera: Pictures = {
  // Only this method of the plugin restores the picture if the phone ends the client meanwhile.
  async take() {
    const photo = { source: 'CAMERA', resultType: 'uri', quality: 100 } as const
    const taken = await Camera.getPhoto(photo).catch(ignoreCancelled)
    return pictureOf(taken?.path)
  },
  async pick() {
    const picked = await Camera.chooseFromGallery({ limit: 1, quality: 100 }).catch(
      ignoreErrorCode('OS-PLUG-CAMR-0020'),
    )
    return pictureOf(picked?.results[0]?.uri)
  },
  async resume() {
    const taken = await Promise.race([restored, rejectAfterTimeout()])
    if (taken.success) return pictureOf(taken.data?.path)
    return ignoreCancelled(taken.error)
  },
}

/** In ms: the phone may still be busy with the picture when the client has restarted. */
const RESTORE_TIMEOUT_MS = 10_000

/** After a restart the shell reports the result that the ended client had asked for. */
const restored = new Promise<RestoredListenerEvent>((resolve) => {
  void App.addListener('appRestoredResult', (result) => result.pluginId === 'Camera' && resolve(result))
})

function rejectAfterTimeout(): Promise<never> {
  return new Promise((_, reject) => setTimeout(() => reject(new Error('No picture was taken')), RESTORE_TIMEOUT_MS))
}

/** The plugin has no error code for a user who backs out, only a text. */
function ignoreCancelled(error: { message?: string } | undefined): undefined {
  if (!error?.message?.includes('cancelled')) throw error
}

const isIOS = Capacitor.getPlatform() === 'ios'

export const phoneCameraPreview: Preview = {
  start({ x, y, width, height }, camera) {
    // iPhones expect the corner in pixels, and apply it twice.
    const scale = isIOS ? devicePixelRatio / 2 : 1
    return CameraPreview.start({
      // Both kinds of phones ignore numbers that are not whole.
      x: Math.round(x * scale),
      y: Math.round(y * scale),
      width: Math.round(width),
      height: Math.round(height),
      position: camera === 'front' ? 'front' : 'rear',
      disableAudio: true,
      // Otherwise an iPhone laid flat would turn a wide picture upright.
      rotateWhenOrientationChanged: false,
    })
  },
  // iPhones know only two qualities: 100 is the best, everything below it the worst.
  take: async ({ quality }) => (await CameraPreview.capture({ quality: isIOS ? 100 : Math.round(quality) })).value,
  stop: () => CameraPreview.stop(),
}

async function pictureOf(uri: string | undefined): Promise<string | undefined> {
  return uri ? readDataUrl(await readFile(uri)) : undefined
}
