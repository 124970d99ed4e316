import { Capacitor } from '@capacitor/core'
import { readDataUrl } from '@/util/dataUrl'
import type { Camera as Pictures, CameraPreview as Preview } from '../types'
import { readFile } from './files'
import { Camera, CameraPreview } from './plugins'
import { unless } from './unless'

export const phoneCamera: Pictures = {
  async take() {
    const taken = await Camera.takePhoto({ quality: 100 }).catch(unless('OS-PLUG-CAMR-0006'))
    return pictureOf(taken?.uri)
  },
  async pick() {
    const picked = await Camera.chooseFromGallery({ limit: 1, quality: 100 }).catch(unless('OS-PLUG-CAMR-0020'))
    return pictureOf(picked?.results[0]?.uri)
  },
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
