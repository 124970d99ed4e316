import { readonly, ref } from 'vue'
import type { Router } from 'vue-router'
import { loadAnew, tellLostScript } from './loadAnew'

const PATIENCE = 250
const loading = ref(false)
let timer: ReturnType<typeof setTimeout> | undefined

/** True while a requested screen, or a part of it, is still loading over a slow network. */
export const loadingScreen = readonly(loading)

function begin(): void {
  clearTimeout(timer)
  timer = setTimeout(() => (loading.value = true), PATIENCE)
}

function done(): void {
  clearTimeout(timer)
  loading.value = false
}

export async function whileLoading(part: Promise<unknown>): Promise<void> {
  begin()
  await part.finally(done)
}

export function watchScreensLoad(router: Router): void {
  router.beforeEach(begin)
  router.afterEach(done)
  router.onError(async (_, to, from) => {
    done()
    // Only a tap may reload the client, never the start itself.
    const begins = from.matched.length === 0 || from.name === 'root'
    if (!begins) await whileLoading(loadAnew(to.name, from.name))
    tellLostScript()
  })
}
