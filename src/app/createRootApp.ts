import { createApp, type App, type Component } from 'vue'
import { createStateStore } from '@/store'
import { AppBus, type AppVm } from '@/store/appBus'
import { RequestError } from '@/store/requests/requestError'
import { Abandoned } from '@/store/requests/context'
import { DebugLog } from '@/util/debugLog'
import { reloadApp } from './reloadApp'
import { trackScreenLoading } from './screenLoading'
import { retryMainStylesheet } from './retryStyles'
import { navigation, router } from './navigation'
import '@/styles/theme.css'

/** Matches the name that Vue gives to a component update, in production and in development. */
const COMPONENT_UPDATE = /#runtime-15$|^component update$/

/** Creates the Vue app with its store and navigation. */
export function createRootApp(rootComponent: Component): App {
  const app = createApp(rootComponent)
  let hasBrokenUpdate = false
  app.config.errorHandler = (error, component, info) => {
    DebugLog.log(error)
    if (!COMPONENT_UPDATE.test(info)) return
    // An error during an update leaves the screen partly rendered, and Vue can't unmount it afterwards. When the user
    // opens the next screen, the update of the root component therefore fails, too. Only a reload helps then.
    if (component?.$parent) hasBrokenUpdate = true
    else if (hasBrokenUpdate) void reloadApp(navigation.currentRoute())
  }
  // Screens don't catch failed requests, because these show their own message. The browser must not log them as errors.
  window.addEventListener('unhandledrejection', (event) => {
    if (event.reason instanceof Abandoned || event.reason instanceof RequestError) event.preventDefault()
  })
  window.addEventListener('load', retryMainStylesheet)
  app.use(createStateStore())
  // Until the rest of the app has loaded, `AppBus.vm` can only navigate. `fullApp.ts` then replaces it with an object
  // that also has the store's members.
  AppBus.vm = navigation as AppVm
  trackScreenLoading(router)
  return app
}
