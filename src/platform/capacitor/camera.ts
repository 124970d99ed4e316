import type { RestoredListenerEvent } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { readDataUrl } from '@/util/dataUrl'
import type { Camera as Pictures, CameraPreview as Preview } from '../types'
import { readFile } from './files'
import { App, Camera, CameraPreview } from './plugins'
import { unless } from './unless'

export const phoneCamera: Pictures = {
  // Of the plugin's ways to take a picture only this one brings it to a client that the phone has ended meanwhile.
  async take() {
    const photo = { source: 'CAMERA', resultType: 'uri', quality: 100 } as const
    const taken = await Camera.getPhoto(photo).catch(unlessCancelled)
    return pictureOf(taken?.path)
  },
  async pick() {
    const picked = await Camera.chooseFromGallery({ limit: 1, quality: 100 }).catch(unless('OS-PLUG-CAMR-0020'))
    return pictureOf(picked?.results[0]?.uri)
  },
  async resume() {
    const taken = await Promise.race([restored, rejectLate()])
    if (taken.success) return pictureOf(taken.data?.path)
    return unlessCancelled(taken.error)
  },
}

/** A phone may still be busy with the picture when the client is back already. */
const PATIENCE = 10_000

/** The shell tells a client that begins anew what the last one had asked for. */
const restored = new Promise<RestoredListenerEvent>((resolve) => {
  void App.addListener('appRestoredResult', (result) => result.pluginId === 'Camera' && resolve(result))
})

function rejectLate(): Promise<never> {
  return new Promise((_, reject) => setTimeout(() => reject(new Error('No picture was taken')), PATIENCE))
}

/** The plugin has no code for a user who backs out, only words. */
function unlessCancelled(error: { message?: string } | undefined): undefined {
  if (!error?.message?.includes('cancelled')) throw error
}

const isIOS = Capacitor.getPlatform() === 'ios'

export const phoneCameraPreview: Preview = {
  start({ x, y, width, height }, camera) {
    // iPhones take the corner in pixels, and move the picture by it twice.
    const scale = isIOS ? devicePixelRatio / 2 : 1
    return CameraPreview.start({
      // Both kinds of phones pass over numbers that are not whole.
      x: Math.round(x * scale),
      y: Math.round(y * scale),
      width: Math.round(width),
      height: Math.round(height),
      position: camera === 'front' ? 'front' : 'rear',
      disableAudio: true,
      // An iPhone laid flat would turn a wide picture into a high one.
      rotateWhenOrientationChanged: false,
    })
  },
  // iPhones know the best quality and the worst, which is all below 100.
  take: async ({ quality }) => (await CameraPreview.capture({ quality: isIOS ? 100 : Math.round(quality) })).value,
  stop: () => CameraPreview.stop(),
}

async function pictureOf(uri: string | undefined): Promise<string | undefined> {
  return uri ? readDataUrl(await readFile(uri)) : undefined
}
