import type { ScreenNavigation } from '@/app/useScreen'
import { useAppStore } from '@/store/modules/app'
import { useQrcodeStore } from '@/store/modules/qrcode'
import type { QrcodeRecordType } from '@/store/records/qrcode'
import { withLoadingOverlay } from '../page/withLoadingOverlay'

/**
 * Shows the QR code of a waybill or car, so that another user can scan it. The user can cancel this by closing the
 * loading overlay.
 */
export async function showQrcode(
  screen: ScreenNavigation,
  title: string,
  kind: QrcodeRecordType,
  id: string,
): Promise<void> {
  const data = { relationResourceId: id, relationResourceType: kind }
  const qrcodeValue = await withLoadingOverlay('加载中......', async () => {
    const { quickResponseCodeID } = await useQrcodeStore().createQrcode({ data })
    return useAppStore().getIsShowLoading ? quickResponseCodeID : undefined
  })
  if (qrcodeValue) screen.openRoute('qrcodeshow', { title, qrcodeValue })
}
