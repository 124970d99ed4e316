import { platform } from '@/platform'
import { getPermission } from '@/platform/permission'
import { tell } from '@/store/tell'
import { DebugLog } from '@/util/debugLog'

/** Asks for the camera; resolves to whether a ticket can be photographed. Other phones ask by themselves. */
export async function readyForPhoto(): Promise<boolean> {
  if (platform.device.platform !== 'Android') return true
  try {
    await getPermission('camera')
    return true
  } catch (error) {
    DebugLog.log(error)
    tell('相机权限申请失败')
    return false
  }
}
