import { platform } from '@/platform'
import { DebugLog } from '@/util/debugLog'
import { singleFlight } from '@/util/values'

/** Sequence numbers that identify the responses of the push service. */
export const ALIAS_SEQUENCE = 1
export const TAGS_SEQUENCE = 2

/** Stops push messages to the last user of this phone, and clears the badge on the app's icon. */
export const unregisterPush = singleFlight(async () => {
  const { device, push, iconBadge } = platform
  if (device.platform === 'browser') return
  const tasks = [
    push.deleteAlias({ sequence: ALIAS_SEQUENCE }),
    push.cleanTags({ sequence: TAGS_SEQUENCE }),
    iconBadge.clear(),
  ]
  await Promise.all(tasks.map((task) => task.catch(DebugLog.log)))
})
