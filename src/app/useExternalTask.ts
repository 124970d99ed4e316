import { saveDraft } from './screenDraft'
import { useDraft } from './useDraft'

/**
 * For tasks outside the client, such as taking a picture with the phone's camera. A phone short of memory may end the
 * client meanwhile: the next client then opens this screen again and calls `resume`.
 */
export function useExternalTask(name: string, resume: () => void): <T>(task: () => Promise<T>) => Promise<T> {
  let isRunning = false
  useDraft(name, { read: () => isRunning || undefined, restore: resume })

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
