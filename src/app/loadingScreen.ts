import { readonly, ref } from 'vue'
import type { Router } from 'vue-router'
import { AppBus } from '@/store/appBus'
import { RequestError } from '@/store/request'
import { showTips } from '@/store/tips'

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
    // A user who has no screen yet needs a way to try again.
    const stay = ![undefined, 'root'].includes(AppBus.vm.currentRoute())
    showTips(AppBus.vm, new RequestError('Network Error', 'router:'), { stay })
  })

  function done(): void {
    clearTimeout(timer)
    loading.value = false
  }
}
