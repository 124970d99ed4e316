import { DebugLog } from '@/util/debugLog'
import { platform, type Position } from '.'

/** Where the phone is by its satellites; nothing when it cannot or may not tell. */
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
