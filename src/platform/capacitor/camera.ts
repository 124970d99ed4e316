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

export const phoneCameraPreview: Preview = {
  start: (place, camera) =>
    CameraPreview.start({ ...place, position: camera === 'front' ? 'front' : 'rear', disableAudio: true }),
  take: async (options) => (await CameraPreview.capture(options)).value,
  stop: () => CameraPreview.stop(),
}

async function pictureOf(uri: string | undefined): Promise<string | undefined> {
  return uri ? readDataUrl(await readFile(uri)) : undefined
}
