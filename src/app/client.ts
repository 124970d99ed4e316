import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { AppBus } from '@/store/appBus'
import { createFacade } from '@/store/facade'
import { followOtherTabs } from '@/store/session/followOtherTabs'
import '@/styles/otherMedia.css'
import '@/styles/records.css'
import '@/styles/states.css'
import '@/ui/dialog'
import { mayOpen } from './access'
import { followKeys } from './keyboard'
import { drawn } from '@/ui/firstIcons'
import { icons } from '@/ui/icons'
import { addScreens, navigation, router } from './navigation'
import { screens } from './routes'
import { followScreens } from './savepoint'
import { watchFocus } from './screenFocus'

AppBus.vm = Object.assign(createFacade(), navigation)
registerEvents(StepRegistry)
Object.assign(drawn, icons)
addScreens(screens)
router.beforeEach(mayOpen)
followScreens()
watchFocus(router)
document.addEventListener('keydown', followKeys, true)
window.addEventListener('storage', followOtherTabs)

export { allSent } from '@/store/requests/underWay'
export { mCheck, mCheckAndRefresh } from './checkSignIn'
export { default as KroUpdates } from './KroUpdates.vue'
export { lookForNewScreens } from './newScreens'
export { saveScreen } from './savepoint'
export { sendVcode, signIn } from './signIn'
