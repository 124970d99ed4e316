import { createApp, type App, type Component } from 'vue'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { createStateStore } from '@/store'
import { AppBus } from '@/store/appBus'
import { createFacade } from '@/store/facade'
import { Abandoned } from '@/store/wanted'
import { DebugLog } from '@/util/debugLog'
import { watchScreensLoad } from './loadingScreen'
import { navigation, router } from './navigation'
import '@/styles/theme.css'
import '@/styles/states.css'

/** A page with the client's store, steps and navigation behind it. */
export function createClient(page: Component): App {
  const app = createApp(page)
  app.config.errorHandler = (error) => DebugLog.log(error)
  window.addEventListener('unhandledrejection', (event) => {
    if (event.reason instanceof Abandoned) event.preventDefault()
  })
  app.use(createStateStore())
  AppBus.vm = Object.assign(createFacade(), navigation)
  registerEvents(StepRegistry)
  watchScreensLoad(router)
  return app
}
