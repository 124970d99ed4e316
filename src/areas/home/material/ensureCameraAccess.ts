import { platform } from '@/platform'
import { readInstalledVersion } from '@/platform/readInstalledVersion'
import { getPermission } from '@/platform/permission'
import { notify } from '@/store/notify'
import { DebugLog } from '@/util/debugLog'
import { compare } from '@/util/versions'

/**
 * Resolves to whether the screen with the camera can be opened. On Android, this requires app version 0.1.8 or later, and
 * the user is asked for the permission. If they refuse, the screen opens nevertheless and shows the error.
 */
export async function ensureCameraAccess(): Promise<boolean> {
  // Called on every device, because it also saves the version for the next app update.
  const version = await readInstalledVersion()
  if (platform.device.platform !== 'Android') return true
  if (compare('0.1.8', version)) {
    notify('请更新到最新版本')
    return false
  }
  try {
    await getPermission('camera')
    return true
  } catch (error) {
    DebugLog.log(error)
    notify('相机权限申请失败')
    return false
  }
}
