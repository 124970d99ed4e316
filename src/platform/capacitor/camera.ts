import type { RestoredListenerEvent } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { readDataUrl } from '@/util/dataUrl'
import type { Camera as CameraInterface, CameraPreview as CameraPreviewInterface } from '../types'
import { readFile } from './files'
import { App, Camera, CameraPreview } from './plugins'
import { ignoreErrorCode } from './ignoreErrorCode'

export const phoneCamera: CameraInterface = {
  // Only `getPhoto` can restore the picture if the system kills the app while the camera is open.
  async take() {
    const photo = { source: 'CAMERA', resultType: 'uri', quality: 100 } as const
    const taken = await Camera.getPhoto(photo).catch(ignoreCancelled)
    return readPhoto(taken?.path)
  },
  async pick() {
    const picked = await Camera.chooseFromGallery({ limit: 1, quality: 100 }).catch(
      // The user has cancelled.
      ignoreErrorCode('OS-PLUG-CAMR-0020'),
    )
    return readPhoto(picked?.results[0]?.uri)
  },
  async resume() {
    const taken = await Promise.race([restored, rejectAfterTimeout()])
    if (taken.success) return readPhoto(taken.data?.path)
    return ignoreCancelled(taken.error)
  },
}

/** The phone may still be processing the picture when the app has restarted. */
const RESTORE_TIMEOUT_MS = 10_000

/** After a restart, Capacitor reports the result of the call during which the app was killed. */
const restored = new Promise<RestoredListenerEvent>((resolve) => {
  void App.addListener('appRestoredResult', (result) => result.pluginId === 'Camera' && resolve(result))
})

function rejectAfterTimeout(): Promise<never> {
  return new Promise((_, reject) => setTimeout(() => reject(new Error('No picture was taken')), RESTORE_TIMEOUT_MS))
}

/** The plugin has no error code for a user who cancels, only a message. */
function ignoreCancelled(error: { message?: string } | undefined): undefined {
  if (!error?.message?.includes('cancelled')) throw error
}

const isIOS = Capacitor.getPlatform() === 'ios'

export const phoneCameraPreview: CameraPreviewInterface = {
  start({ x, y, width, height }, camera) {
    // On iOS, the plugin expects `x` and `y` in device pixels, and moves the preview by them twice.
    const scale = isIOS ? devicePixelRatio / 2 : 1
    return CameraPreview.start({
      // On both platforms, the plugin ignores numbers with a fraction.
      x: Math.round(x * scale),
      y: Math.round(y * scale),
      width: Math.round(width),
      height: Math.round(height),
      position: camera === 'front' ? 'front' : 'rear',
      disableAudio: true,
      // Otherwise an iPhone that lies flat would rotate a landscape picture to portrait.
      rotateWhenOrientationChanged: false,
    })
  },
  // On iOS, the plugin has only two qualities: the best for 100, and the worst for any lower number.
  take: async ({ quality }) => (await CameraPreview.capture({ quality: isIOS ? 100 : Math.round(quality) })).value,
  stop: () => CameraPreview.stop(),
}

async function readPhoto(uri: string | undefined): Promise<string | undefined> {
  return uri ? readDataUrl(await readFile(uri)) : undefined
}
