import KroPwdLogin from '@/areas/account/signIn/KroPwdLogin.vue'
import App from '@/app/App.vue'
import { createRootApp } from '@/app/createRootApp'
import { loadFullApp } from '@/app/loadFullApp'
import { addScreens, router } from '@/app/navigation'
import { LocalStore } from '@/util/localStore'

// The login page is part of the first script, so that it opens at once, even on a slow network.
addScreens({ pwdlogin: KroPwdLogin })
// With a saved sign-in, the app continues without the login page and needs its other parts immediately.
if (LocalStore.get('expire')) void loadFullApp().catch(() => undefined)
createRootApp(App).use(router).mount('#root')
