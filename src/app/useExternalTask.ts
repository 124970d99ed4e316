import { saveDraft } from './screenDraft'
import { useDraft } from './useDraft'

/**
 * Returns a function that runs a task outside the app, such as taking a picture with the phone's camera. The phone may
 * stop the app in the meantime to free memory. The next start then opens this screen again and calls `resume`.
 */
export function useExternalTask(name: string, resume: () => void): <T>(task: () => Promise<T>) => Promise<T> {
  let isRunning = false
  useDraft(name, { read: () => isRunning || undefined, discardQuestion: () => undefined, restore: resume })

  return async (task) => {
    isRunning = true
    try {
      await saveDraft()
      return await task()
    } finally {
      isRunning = false
    }
  }
}
