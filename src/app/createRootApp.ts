import { createApp, type App, type Component } from 'vue'
import { createStateStore } from '@/store'
import { AppBus, type AppVm } from '@/store/appBus'
import { RequestError } from '@/store/requests/requestError'
import { Abandoned } from '@/store/requests/context'
import { DebugLog } from '@/util/debugLog'
import { reloadApp } from './reloadApp'
import { trackScreenLoading } from './loadingScreen'
import { retryMainStylesheet } from './retryStyles'
import { navigation, router } from './navigation'
import '@/styles/theme.css'

/** Matches the name that Vue gives to a component update, in production and in development. */
const COMPONENT_UPDATE = /#runtime-15$|^component update$/

/** Creates the Vue app with its store and navigation. */
export function createRootApp(page: Component): App {
  const app = createApp(page)
  let hasBrokenUpdate = false
  app.config.errorHandler = (error, component, when) => {
    DebugLog.log(error)
    if (!COMPONENT_UPDATE.test(when)) return
    // An error during an update leaves the screen partly rendered, and Vue can't unmount it afterwards.
    if (component?.$parent) hasBrokenUpdate = true
    else if (hasBrokenUpdate) void reloadApp(navigation.currentRoute())
  }
  // Do not log failed requests as errors, because the user has already been told.
  window.addEventListener('unhandledrejection', (event) => {
    if (event.reason instanceof Abandoned || event.reason instanceof RequestError) event.preventDefault()
  })
  window.addEventListener('load', retryMainStylesheet)
  app.use(createStateStore())
  // The members of the store are added when the rest of the app has loaded.
  AppBus.vm = navigation as AppVm
  trackScreenLoading(router)
  return app
}
