import { addMessages } from '@/config/messages'
import { serverMessages } from '@/config/serverMessages'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { AppBus } from '@/store/appBus'
import { createFacade } from '@/store/facade'
import { syncWithOtherTabs } from '@/store/session/syncWithOtherTabs'
import '@/styles/otherMedia.css'
import '@/styles/records.css'
import '@/styles/states.css'
import '@/ui/dialog'
import { ignoreAccidentalTaps } from '@/ui/accidentalTaps'
import { checkRouteAccess } from './access'
import { handleKeyDown } from './keyboard'
import { loadedIcons } from '@/ui/loginIcons'
import { icons } from '@/ui/icons'
import { addScreens, navigation, router } from './navigation'
import { screens } from './routes'
import { trackDrafts } from './screenDraft'
import { restoreFocusOnNavigation } from './screenFocus'
import { selectOnTap } from './selectOnTap'
import { alertIfSendingFails } from './sendingFailures'

/*
 * The parts of the app that are not needed to display the login page. Loading this module adds the store's members to
 * `AppBus.vm`, and registers the flow steps and the screens.
 */

AppBus.vm = Object.assign(createFacade(), navigation)
registerEvents(StepRegistry)
Object.assign(loadedIcons, icons)
addMessages(serverMessages)
addScreens(screens)
router.beforeEach(checkRouteAccess)
router.beforeResolve(alertIfSendingFails)
trackDrafts()
restoreFocusOnNavigation(router)
document.addEventListener('keydown', handleKeyDown, true)
selectOnTap()
ignoreAccidentalTaps()
window.addEventListener('storage', syncWithOtherTabs)

export { waitForChanges } from '@/store/requests/inFlight'
export { mCheck, mCheckAndRefresh } from './checkSignIn'
export { default as KroUpdates } from './KroUpdates.vue'
export { installHotUpdateWhenIdle } from './hotUpdateWhenIdle'
export { saveDraft } from './screenDraft'
export { sendVcode, signIn } from './signIn'
