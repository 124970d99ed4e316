import { saveDraft } from '@/app/screenDraft'
import { useExternalTask } from '@/app/useExternalTask'
import { platform } from '@/platform'
import { stampPhoto, takePhoto } from './PhotoCapture'

/**
 * Returns a function that takes a picture. The picture is kept even if the phone terminates the app while its camera is
 * open.
 */
export function useCamera(maxSide: number, take: (read: () => Promise<string | undefined>) => Promise<unknown>) {
  const leave = useExternalTask('camera', () => void take(resumePhoto))

  async function resumePhoto(): Promise<string | undefined> {
    const picture = await platform.camera.resume()
    return picture && stampPhoto(maxSide, picture)
  }

  return async function photograph(): Promise<void> {
    await take(() => leave(() => takePhoto(maxSide)))
    // Save the draft again, now with the picture.
    await saveDraft()
  }
}
