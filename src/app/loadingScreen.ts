import { readonly, ref } from 'vue'
import type { Router } from 'vue-router'
import { loadAnew, tellLostScript } from './loadAnew'

const PATIENCE = 250
const loading = ref(false)

/** True while a screen that was asked for is still on its way over a slow network. */
export const loadingScreen = readonly(loading)

export function watchScreensLoad(router: Router): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  router.beforeEach(() => {
    clearTimeout(timer)
    timer = setTimeout(() => (loading.value = true), PATIENCE)
  })
  router.afterEach(done)
  router.onError(async (_, to, from) => {
    done()
    // Only a tap loads the client anew, never what follows the start by itself.
    const begins = from.matched.length === 0 || from.name === 'root'
    if (!begins) await loadAnew(to.name, from.name)
    tellLostScript()
  })

  function done(): void {
    clearTimeout(timer)
    loading.value = false
  }
}
