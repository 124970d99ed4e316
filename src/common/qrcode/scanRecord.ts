import { platform, UnavailableError } from '@/platform'
import { useQrcodeStore } from '@/store/modules/qrcode'
import { trackAction } from '@/store/requests/inFlight'
import { Abandoned } from '@/store/requests/context'
import { hasNoServiceResponse } from '@/store/requests/requestError'
import { formatTip } from '@/store/requests/tips'
import { DebugLog } from '@/util/debugLog'
import { CAMERA_UNAVAILABLE } from '../media/PhotoCapture'
import type { QrcodeInfo } from '@/store/records/qrcode'

interface Scan {
  /** The waybill or car that the code belongs to; undefined if the user cancels, or if nothing is found. */
  record?: QrcodeInfo
  /** Message for the user if the camera could not be opened, or if the service could not be reached. */
  errorMessage?: string
}

/** Scans the code of a waybill or car. Rejects on a device that cannot scan. */
export async function scanRecord(relationResourceType: QrcodeInfo['relationResourceType']): Promise<Scan> {
  let quickResponseCodeID: string | undefined
  try {
    const scan = platform.scanner.scan({ prompt: '请将二维码置于框内' })
    // Prevents an update from reloading the app, which would close the camera.
    trackAction(scan)
    quickResponseCodeID = await scan
  } catch (error) {
    if (error instanceof UnavailableError) throw error
    DebugLog.log(error)
    return { errorMessage: CAMERA_UNAVAILABLE }
  }
  if (!quickResponseCodeID) return {}
  try {
    const data = { quickResponseCodeID, relationResourceType, action: 'get' } as const
    const record = await useQrcodeStore().dispatchQrcode({ data })
    return record.relationResourceId ? { record } : {}
  } catch (error) {
    if (error instanceof Abandoned) throw error
    DebugLog.log(error)
    // The code may be valid.
    return hasNoServiceResponse(error) ? { errorMessage: formatTip(error)?.text } : {}
  }
}
