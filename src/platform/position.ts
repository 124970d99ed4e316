import { DebugLog } from '@/util/debugLog'
import { platform, type Position } from '.'

/** Returns the phone's position, or undefined if it's unavailable or the user doesn't permit it. */
export async function getCurrentPosition(): Promise<Position | undefined> {
  try {
    const position = await platform.position.current()
    DebugLog.log('Get base GPS information successfully')
    return position
  } catch (error) {
    DebugLog.log("Can't get base GPS information")
    DebugLog.log(error)
    return undefined
  }
}
