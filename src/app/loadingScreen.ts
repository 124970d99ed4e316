import { readonly, ref } from 'vue'
import type { Router } from 'vue-router'
import { reloadApp, notifyChunkLoadError } from './reloadApp'

const LOADING_DELAY_MS = 250
const loading = ref(false)
let timer: ReturnType<typeof setTimeout> | undefined

/** True while a requested screen, or a part of it, is still loading over a slow network. */
export const loadingScreen = readonly(loading)

function begin(): void {
  clearTimeout(timer)
  timer = setTimeout(() => (loading.value = true), LOADING_DELAY_MS)
}

function done(): void {
  clearTimeout(timer)
  loading.value = false
}

export async function withLoadingScreen(part: Promise<unknown>): Promise<void> {
  begin()
  await part.finally(done)
}

export function trackScreenLoading(router: Router): void {
  router.beforeEach(begin)
  router.afterEach(done)
  router.onError(async (_, to, from) => {
    done()
    // Reload the page only after the user has tapped something, never during startup.
    const begins = from.matched.length === 0 || from.name === 'root'
    if (!begins) await withLoadingScreen(reloadApp(to.name, from.name))
    notifyChunkLoadError()
  })
}
