import { saveScreen } from './savepoint'
import { useSavepoint } from './useSavepoint'

/**
 * For tasks outside the client, such as taking a picture with the phone's camera. A phone short of memory may end the
 * client meanwhile: the next client then opens this screen again and calls `resume`.
 */
export function useErrand(name: string, resume: () => void): <T>(errand: () => Promise<T>) => Promise<T> {
  let isOut = false
  useSavepoint(name, { read: () => isOut || undefined, restore: resume })

  return async (errand) => {
    isOut = true
    try {
      await saveScreen()
      return await errand()
    } finally {
      isOut = false
    }
  }
}
