import { createApp, type App, type Component } from 'vue'
import { createStateStore } from '@/store'
import { AppBus, type AppVm } from '@/store/appBus'
import { RequestError } from '@/store/requests/requestError'
import { Abandoned } from '@/store/requests/wanted'
import { DebugLog } from '@/util/debugLog'
import { watchScreensLoad } from './loadingScreen'
import { navigation, router } from './navigation'
import '@/styles/theme.css'

/** Creates the page with the client's store and navigation. */
export function createClient(page: Component): App {
  const app = createApp(page)
  app.config.errorHandler = (error) => DebugLog.log(error)
  // The user has already been told of a refused request, so it need not be logged as an error.
  window.addEventListener('unhandledrejection', (event) => {
    if (event.reason instanceof Abandoned || event.reason instanceof RequestError) event.preventDefault()
  })
  app.use(createStateStore())
  // The store's members are added once the rest of the client has loaded.
  AppBus.vm = navigation as AppVm
  watchScreensLoad(router)
  return app
}
