import { saveDraft } from '@/app/screenDraft'
import { useExternalTask } from '@/app/useExternalTask'
import { platform } from '@/platform'
import { stampPhoto, takePhoto } from './PhotoCapture'

/**
 * Returns a function that takes a picture. It calls `addPhoto` with a function that resolves to the picture as a data
 * URL, or to undefined if there is none. The picture is also added if the phone has stopped the app while the camera
 * was open.
 */
export function useCamera(maxSide: number, addPhoto: (read: () => Promise<string | undefined>) => Promise<unknown>) {
  const runExternalTask = useExternalTask('camera', () => void addPhoto(resumePhoto))

  async function resumePhoto(): Promise<string | undefined> {
    const picture = await platform.camera.resume()
    return picture && stampPhoto(maxSide, picture)
  }

  return async function photograph(): Promise<void> {
    await addPhoto(() => runExternalTask(() => takePhoto(maxSide)))
    // Save the draft again, now with the picture.
    await saveDraft()
  }
}
