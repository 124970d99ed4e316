import { reloadCurrentScreen } from './reloadApp'

/**
 * Imports a chunk of the current screen. If that fails while the user `isWaiting` for it, reloads the page, because
 * some browsers never request a failed script again.
 */
export async function importOrReload<T>(load: () => Promise<T>, isWaiting: () => boolean): Promise<T> {
  return load().catch(async (error: unknown) => {
    if (isWaiting()) await reloadCurrentScreen()
    throw error
  })
}
