import { platform } from '@/platform'
import { getPermission } from '@/platform/permission'
import { tell } from '@/store/tell'
import { DebugLog } from '@/util/debugLog'
import { LocalStore } from '@/util/localStore'
import { compare } from '@/util/versions'

/** The first version of the app that can photograph a ticket. */
const FIRST_WITH_CAMERA = '0.1.8'

/** Checks the app's version and asks for the camera; resolves to whether a ticket can be photographed. */
export async function readyForPhoto(): Promise<boolean> {
  const { device, appInfo } = platform
  if (device.platform === 'browser') return true
  const version = await appInfo.version()
  LocalStore.set('AppVersion', version)
  if (device.platform === 'iOS') return true
  if (compare(FIRST_WITH_CAMERA, version)) {
    tell('请更新到最新版本')
    return false
  }
  try {
    await getPermission('camera')
    return true
  } catch (error) {
    DebugLog.log(error)
    tell('相机权限申请失败')
    return false
  }
}
