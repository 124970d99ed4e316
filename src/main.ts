import KroPwdLogin from '@/areas/account/signIn/KroPwdLogin.vue'
import App from '@/app/App.vue'
import { createRootApp } from '@/app/createRootApp'
import { loadAppCore } from '@/app/loadAppCore'
import { addScreens, router } from '@/app/navigation'
import { LocalStore } from '@/util/localStore'

// The login page is part of the first script, so it can open after a session has expired even if nothing else loads.
addScreens({ pwdlogin: KroPwdLogin })
if (LocalStore.get('expire')) void loadAppCore().catch(() => undefined)
createRootApp(App).use(router).mount('#root')
