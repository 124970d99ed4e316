import { createApp } from 'vue'
import App from '@/app/App.vue'
import { watchScreensLoad } from '@/app/loadingScreen'
import { navigation, router } from '@/app/navigation'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { createStateStore } from '@/store'
import { AppBus } from '@/store/appBus'
import { createFacade } from '@/store/facade'
import { DebugLog } from '@/util/debugLog'
import '@/styles/theme.css'
import '@/styles/states.css'

const app = createApp(App)
app.config.errorHandler = (error) => DebugLog.log(error)
app.use(createStateStore())

AppBus.vm = { ...createFacade(), ...navigation }
registerEvents(StepRegistry)
watchScreensLoad(router)

app.use(router).mount('#root')
