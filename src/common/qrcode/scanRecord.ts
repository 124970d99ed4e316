import { platform, Unavailable } from '@/platform'
import { useQrcodeStore, type QrcodeInfo } from '@/store/modules/qrcode'
import { Abandoned } from '@/store/requests/wanted'
import { DebugLog } from '@/util/debugLog'

/**
 * Scans a code and finds the waybill or car that it stands for; nothing when the user backs out or the code says
 * nothing. Rejects on a device that has nothing to scan with.
 */
export async function scanRecord(relationResourceType: QrcodeInfo['relationResourceType']) {
  try {
    const quickResponseCodeID = await platform.scanner.scan({ prompt: '请将二维码置于框内' })
    if (!quickResponseCodeID) return undefined
    return await useQrcodeStore().dispatchQrcode({ data: { quickResponseCodeID, relationResourceType, action: 'get' } })
  } catch (error) {
    if (error instanceof Unavailable || error instanceof Abandoned) throw error
    DebugLog.log(error)
    return undefined
  }
}
