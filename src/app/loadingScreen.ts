import { readonly, ref } from 'vue'
import type { Router } from 'vue-router'
import { MessageCatalogue } from '@/config/messages'
import { AppBus } from '@/store/appBus'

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
  router.onError(() => {
    done()
    const text = MessageCatalogue['Error: Network Error']?.text.cn ?? ''
    AppBus.vm.setSnackBar({ value: { visible: true, color: 'error', text } })
  })

  function done(): void {
    clearTimeout(timer)
    loading.value = false
  }
}
