import { readPicture } from '@/common/media/PhotoCapture'
import { textRecognition } from '@/config/textRecognition'
import { platform } from '@/platform'
import { readInstalledVersion } from '@/platform/readInstalledVersion'
import { base64Of } from '@/util/dataUrl'
import { requestCloud } from '../cloud'

/** Returns whether tickets can be read. iPhones do this themselves, and other devices need the cloud service. */
export function canRecognize(): boolean {
  return platform.device.platform === 'iOS' || Boolean(textRecognition.address)
}

/** Cuts out the middle of the picture, where tickets have their text. On iPhones, also scales it down. */
export async function cropTicket(picture: string): Promise<string> {
  const isIOS = platform.device.platform === 'iOS'
  const image = await readPicture(picture)
  const { width } = image
  // Keeps the part between 23% and 79% of the picture's height.
  const height = image.height / 1.8
  const scale = isIOS ? 1 / 2.5 : 1
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width * scale)
  canvas.height = Math.round(height * scale)
  canvas.getContext('2d')?.drawImage(image, 0, image.height / 4.3, width, height, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL('image/jpeg', isIOS ? 0.1 : 0.8)
}

/** Returns the lines of text in a picture, except those of a single character. */
export async function recognize(picture: string): Promise<string[]> {
  const image = base64Of(picture)
  const lines = platform.device.platform === 'iOS' ? await readByPhone(image) : await readByCloud(image)
  return lines.filter((line) => line.length > 1)
}

async function readByPhone(image: string): Promise<string[]> {
  // The result is not needed here, but this call saves the installed version for the next app update.
  await readInstalledVersion()
  return platform.textReader.read(image)
}

async function readByCloud(image: string): Promise<string[]> {
  const form = new URLSearchParams({ image })
  const path = '/rest/2.0/ocr/v1/accurate_basic'
  const reply = await requestCloud<{ words_result: { words: string }[] }>(textRecognition, path, form, 8000)
  return reply.words_result.map(({ words }) => words)
}
