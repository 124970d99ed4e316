import { platform } from '@/platform'
import { DebugLog } from '@/util/debugLog'
import { oneAtATime } from '@/util/values'

/** Sequence numbers by which the push service tells its answers apart. */
export const ALIAS = 1
export const TAGS = 2

/** Stops all messages to the last user on this phone, and clears the badge on the client's icon. */
export const leavePhone = oneAtATime(async () => {
  const { device, push, iconBadge } = platform
  if (device.platform === 'browser') return
  const ends = [push.deleteAlias({ sequence: ALIAS }), push.cleanTags({ sequence: TAGS }), iconBadge.clear()]
  await Promise.all(ends.map((end) => end.catch(DebugLog.log)))
})
