import { platform } from '@/platform'
import { DebugLog } from '@/util/debugLog'
import { oneAtATime } from '@/util/values'

/** The push service tells its answers apart by these. */
export const ALIAS = 1
export const TAGS = 2

/** Nothing addressed to the last user reaches this phone any more, and its icon counts nothing. */
export const leavePhone = oneAtATime(async () => {
  const { device, push, iconBadge } = platform
  if (device.platform === 'browser') return
  const ends = [push.deleteAlias({ sequence: ALIAS }), push.cleanTags({ sequence: TAGS }), iconBadge.clear()]
  await Promise.all(ends.map((end) => end.catch(DebugLog.log)))
})
