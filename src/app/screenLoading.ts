import { readonly, ref } from 'vue'
import type { Router } from 'vue-router'
import { reloadApp, notifyChunkLoadError } from './reloadApp'

const LOADING_DELAY_MS = 250
const loading = ref(false)
let timer: ReturnType<typeof setTimeout> | undefined

/** Whether the loading bar is shown. It appears only if loading takes longer than `LOADING_DELAY_MS`. */
export const isScreenLoading = readonly(loading)

function startLoading(): void {
  clearTimeout(timer)
  timer = setTimeout(() => (loading.value = true), LOADING_DELAY_MS)
}

function endLoading(): void {
  clearTimeout(timer)
  loading.value = false
}

/** Shows the loading bar until a part of the screen has loaded, or while the app prepares to reload the page. */
export async function withLoadingBar(work: Promise<unknown>): Promise<void> {
  startLoading()
  await work.finally(endLoading)
}

/** Shows the loading bar while a screen loads. If that fails, reloads the page or shows an error. */
export function trackScreenLoading(router: Router): void {
  router.beforeEach(startLoading)
  router.afterEach(endLoading)
  router.onError(async (_, to, from) => {
    endLoading()
    // Reload the page only after the user has tapped something, never during startup.
    const isStartup = from.matched.length === 0 || from.name === 'root'
    if (!isStartup) await withLoadingBar(reloadApp(to.name, from.name))
    notifyChunkLoadError()
  })
}
