import { createApp, type App, type Component } from 'vue'
import { createStateStore } from '@/store'
import { AppBus, type AppVm } from '@/store/appBus'
import { RequestError } from '@/store/requests/requestError'
import { Abandoned } from '@/store/requests/wanted'
import { DebugLog } from '@/util/debugLog'
import { watchScreensLoad } from './loadingScreen'
import { navigation, router } from './navigation'
import '@/styles/theme.css'

/** A page with the client's store and navigation behind it. */
export function createClient(page: Component): App {
  const app = createApp(page)
  app.config.errorHandler = (error) => DebugLog.log(error)
  // Of a refusal the user was told when it came.
  window.addEventListener('unhandledrejection', (event) => {
    if (event.reason instanceof Abandoned || event.reason instanceof RequestError) event.preventDefault()
  })
  app.use(createStateStore())
  // The store's members join with the rest of the client.
  AppBus.vm = navigation as AppVm
  watchScreensLoad(router)
  return app
}
