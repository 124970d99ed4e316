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

/** How Vue names the update of a component in a release, and while it is developed. */
const COMPONENT_UPDATE = /#runtime-15$|^component update$/

/** Creates the page with the client's store and navigation. */
export function createRootApp(page: Component): App {
  const app = createApp(page)
  let hasBrokenUpdate = false
  app.config.errorHandler = (error, component, when) => {
    DebugLog.log(error)
    if (!COMPONENT_UPDATE.test(when)) return
    // An update that breaks off leaves its screen half drawn. Vue then cannot take it away for the next one.
    if (component?.$parent) hasBrokenUpdate = true
    else if (hasBrokenUpdate) void reloadApp(navigation.currentRoute())
  }
  // The user has already been told of a refused request, so it need not be logged as an error.
  window.addEventListener('unhandledrejection', (event) => {
    if (event.reason instanceof Abandoned || event.reason instanceof RequestError) event.preventDefault()
  })
  window.addEventListener('load', retryMainStylesheet)
  app.use(createStateStore())
  // The store's members join with the rest of the client.
  AppBus.vm = navigation as AppVm
  trackScreenLoading(router)
  return app
}
