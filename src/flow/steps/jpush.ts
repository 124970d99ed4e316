import { platform } from '@/platform'
import type { AppVm } from '@/store/appBus'
import { ALIAS_SEQUENCE, unregisterPush, TAGS_SEQUENCE } from '@/store/session/unregisterPush'
import { DebugLog } from '@/util/debugLog'
import { LocalStore } from '@/util/localStore'
import { callNextFunc } from '../engine'
import type { Flow } from '../types'
import { funcFetchMsgForBoxBadge } from './msgbox'
import { speakText } from '../parts/speech'

const MAX_ATTEMPTS = 3
const RETRY_DELAY_MS = 5000

export const funcInitJPush = pushStep(async () => {
  await platform.push.init({ debug: DebugLog.isDebugMode() })
  DebugLog.log(`jpush ${await platform.push.registrationId()}`)
})

/** The server sends push messages to the user's id, or to the account's id if the account has no plant. */
export const funcSetJPushAlias = pushStep((root) =>
  retryWhileSignedIn(root, () =>
    platform.push.setAlias({ sequence: ALIAS_SEQUENCE, alias: root.getUserId() ?? root.getAccountId() ?? '' }),
  ),
)

export const funcSetJPushTags = pushStep((root) =>
  retryWhileSignedIn(root, () => {
    const tags = [root.getAccountId() ?? '', LocalStore.get('tinodeID') ?? ''].filter(Boolean)
    return platform.push.setTags({ sequence: TAGS_SEQUENCE, tags })
  }),
)

/** Also removes the tags, and clears the badge on the app's icon. */
export const funcDeleteJPushAlias = pushStep(unregisterPush)

// Despite their names, the following three steps also set the handlers on iPhones.
export const funcSetRecieveNotificationInAndroidCallback = pushStep(() => platform.push.onNotification(DebugLog.log))

export const funcOpenNotificationInAndroidCallback = pushStep(() => platform.push.onNotificationOpened(DebugLog.log))

export const funcSetRecieveMessageInAndroidCallback = pushStep((root) =>
  platform.push.onMessage(({ message, extras }) => {
    if (!root.getUserToken()) return
    if (extras?.type === 'text_voice') void speakText({ token: root.getTTSToken(), text: message })
    void funcFetchMsgForBoxBadge(root).catch(DebugLog.log)
  }),
)

/** Creates a step that the flow doesn't wait for, so that a slow or missing push service never delays the sign-in. */
function pushStep(work: (root: AppVm) => unknown) {
  return (root: AppVm, flow?: Flow): Promise<void> => {
    if (platform.device.platform !== 'browser') void Promise.resolve(root).then(work).catch(DebugLog.log)
    return callNextFunc(root, flow)
  }
}

/** Retries a failed call a few times while the user is signed in. */
async function retryWhileSignedIn(root: AppVm, call: () => Promise<void>): Promise<void> {
  for (let tries = 0; tries < MAX_ATTEMPTS && root.getUserToken(); tries += 1) {
    try {
      return await call()
    } catch (error) {
      DebugLog.log(error)
      await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS))
    }
  }
}
