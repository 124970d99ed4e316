import { saveDraft } from '@/app/screenDraft'
import { useExternalTask } from '@/app/useExternalTask'
import { platform } from '@/platform'
import { stampPhoto, takePhoto } from './PhotoCapture'

/**
 * Returns a function that takes a picture for a part of a screen. The picture arrives even if the phone ends the client
 * while its camera is open.
 */
export function useCamera(maxSide: number, take: (read: () => Promise<string | undefined>) => Promise<unknown>) {
  const leave = useExternalTask('camera', () => void take(readHeld))

  async function readHeld(): Promise<string | undefined> {
    const picture = await platform.camera.resume()
    return picture && stampPhoto(maxSide, picture)
  }

  return async function photograph(): Promise<void> {
    await take(() => leave(() => takePhoto(maxSide)))
    // Saves the screen again, now with the picture.
    await saveDraft()
  }
}
