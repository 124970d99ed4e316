import { loadHereAnew } from './loadAnew'

/** Imports a part of the current screen. If it is lost although the user has asked for it again, the page loads anew. */
export async function importPart<T>(load: () => Promise<T>, isAgain: boolean): Promise<T> {
  return load().catch(async (error: unknown) => {
    if (isAgain) await loadHereAnew()
    throw error
  })
}
