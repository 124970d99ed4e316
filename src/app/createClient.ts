import { createApp, type App, type Component } from 'vue'
import { createStateStore } from '@/store'
import { AppBus, type AppVm } from '@/store/appBus'
import { RequestError } from '@/store/requests/requestError'
import { Abandoned } from '@/store/requests/waiting'
import { DebugLog } from '@/util/debugLog'
import { watchScreensLoad } from './loadingScreen'
import { navigation, router } from './navigation'
import '@/styles/theme.css'

/** The store's members join with the rest of the client: whoever asks for one before is told so. */
const untilLoaded = new Proxy(navigation as AppVm, {
  get(vm, name) {
    if (name in vm) return Reflect.get(vm, name)
    throw new Error(`${String(name)} comes with the rest of the client`)
  },
})

/** Creates the page with the client's store and navigation. */
export function createClient(page: Component): App {
  const app = createApp(page)
  app.config.errorHandler = (error) => DebugLog.log(error)
  // The user has already been told of a refused request, so it need not be logged as an error.
  window.addEventListener('unhandledrejection', (event) => {
    if (event.reason instanceof Abandoned || event.reason instanceof RequestError) event.preventDefault()
  })
  app.use(createStateStore())
  AppBus.vm = untilLoaded
  watchScreensLoad(router)
  return app
}
