import KroPwdLogin from '@/areas/account/signIn/KroPwdLogin.vue'
import App from '@/app/App.vue'
import { createRootApp } from '@/app/createRootApp'
import { loadAppCore } from '@/app/loadAppCore'
import { addScreens, router } from '@/app/navigation'
import { LocalStore } from '@/util/localStore'

// Part of the first script: an ended sign-in reaches it whatever else can be loaded.
addScreens({ pwdlogin: KroPwdLogin })
if (LocalStore.get('expire')) void loadAppCore().catch(() => undefined)
createRootApp(App).use(router).mount('#root')
