import { saveScreen } from '@/app/savepoint'
import { useErrand } from '@/app/useErrand'
import { platform } from '@/platform'
import { stampPhoto, takePhoto } from './PhotoCapture'

/**
 * Gives the way to take a picture for one part of a screen, which gets it even when the phone ends the client while its
 * camera is open.
 */
export function useCamera(maxSide: number, take: (read: () => Promise<string | undefined>) => Promise<unknown>) {
  const leave = useErrand('camera', () => void take(readHeld))

  async function readHeld(): Promise<string | undefined> {
    const picture = await platform.camera.resume()
    return picture && stampPhoto(maxSide, picture)
  }

  return async function photograph(): Promise<void> {
    await take(() => leave(() => takePhoto(maxSide)))
    // Now with the picture.
    await saveScreen()
  }
}
