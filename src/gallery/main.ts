import { createApp } from 'vue'
import { DEMO_PASSWORD, demoMobileNo, type DemoRole } from '@devserver/accounts'
import { watchScreensLoad } from '@/app/loadingScreen'
import { navigation, router } from '@/app/navigation'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { platform, startPlatform } from '@/platform'
import { createStateStore } from '@/store'
import { AppBus } from '@/store/appBus'
import { asUser } from '@/store/asUser'
import { createFacade } from '@/store/facade'
import Gallery from './Gallery.vue'
import '@/styles/theme.css'
import '@/styles/states.css'

/**
 * Every shared widget on one page, with records of the local server: `/gallery.html?role=customer&phone=android`.
 * It is served in development only and is no part of the client.
 */
const app = createApp(Gallery)
app.use(createStateStore())
AppBus.vm = { ...createFacade(), ...navigation }
registerEvents(StepRegistry)
watchScreensLoad(router)

const role = (new URLSearchParams(location.search).get('role') ?? 'scheduler') as DemoRole
const { vm } = AppBus
await startPlatform()
vm.setPlatform(platform.device.platform)
await vm.fetchAuthToken({ data: { username: demoMobileNo(role), password: DEMO_PASSWORD, tid: '' } })
vm.setUserTenantID({ value: '' })
await vm.fetchAuthInfo(asUser())
await vm.fetchFsToken(asUser())
app.mount('#root')
