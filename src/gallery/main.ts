import { DEMO_PASSWORD, demoMobileNo, type DemoRole } from '@devserver/accounts'
import { createClient } from '@/app/createClient'
import { loadClient } from '@/app/loadClient'
import { fontSetter } from '@/app/viewSize'
import { platform, startPlatform } from '@/platform'
import { AppBus } from '@/store/appBus'
import Gallery from './Gallery.vue'

/**
 * Every shared widget on one page, with records of the local server: `/gallery.html?role=customer&phone=android`.
 * It is served in development only and is no part of the client.
 */
const app = createClient(Gallery)
await loadClient()

const role = (new URLSearchParams(location.search).get('role') ?? 'scheduler') as DemoRole
const { vm } = AppBus
await startPlatform()
vm.setPlatform(platform.device.platform)
await vm.fetchAuthToken({ data: { username: demoMobileNo(role), password: DEMO_PASSWORD, tid: '' } })
vm.setUserTenantID({ value: '' })
await vm.fetchAuthInfo()
await vm.fetchFsToken()
app.mount('#root')
fontSetter()
