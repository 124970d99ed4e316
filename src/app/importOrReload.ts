import { reloadCurrentScreen } from './reloadApp'

/**
 * Imports a part of the current screen. Some browsers never ask again for a script that was lost, so the page loads anew
 * if the user `isWaiting` for it by then.
 */
export async function importOrReload<T>(load: () => Promise<T>, isWaiting: () => boolean): Promise<T> {
  return load().catch(async (error: unknown) => {
    if (isWaiting()) await reloadCurrentScreen()
    throw error
  })
}
