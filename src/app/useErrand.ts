import { saveScreen } from './savepoint'
import { OUT, useSavepoint } from './useSavepoint'

/**
 * For what leads out of the client, such as the phone's camera. Phones short of memory end the client meanwhile: the
 * next one leads the user back to his screen, and calls `resume` on this part of it.
 */
export function useErrand(name: string, resume: () => void): <T>(errand: () => Promise<T>) => Promise<T> {
  let isOut = false
  useSavepoint(name, { read: () => (isOut ? OUT : undefined), restore: resume })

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
