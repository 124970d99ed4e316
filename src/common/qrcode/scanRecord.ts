import { platform, Unavailable } from '@/platform'
import { useQrcodeStore } from '@/store/modules/qrcode'
import { Abandoned } from '@/store/requests/waiting'
import { DebugLog } from '@/util/debugLog'
import type { QrcodeInfo } from '@/store/records/qrcode'

/**
 * Scans a code and finds the waybill or car that it belongs to; undefined when the user backs out or nothing is found.
 * Rejects on a device that cannot scan.
 */
export async function scanRecord(relationResourceType: QrcodeInfo['relationResourceType']) {
  try {
    const quickResponseCodeID = await platform.scanner.scan({ prompt: '请将二维码置于框内' })
    if (!quickResponseCodeID) return undefined
    const data = { quickResponseCodeID, relationResourceType, action: 'get' } as const
    const found = await useQrcodeStore().dispatchQrcode({ data })
    return found.relationResourceId ? found : undefined
  } catch (error) {
    if (error instanceof Unavailable || error instanceof Abandoned) throw error
    DebugLog.log(error)
    return undefined
  }
}
