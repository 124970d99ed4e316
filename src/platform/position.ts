import { DebugLog } from '@/util/debugLog'
import { platform, type Position } from '.'

/** The phone's position by satellite; undefined when it cannot or may not be read. */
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
