import type { ScreenNavigation } from '@/app/useScreen'
import { useQrcodeStore } from '@/store/modules/qrcode'
import type { QrcodeRecordType } from '@/store/records/qrcode'

/** Shows the QR code of a waybill or car, so that another user can scan it. */
export async function showQrcode(
  screen: ScreenNavigation,
  title: string,
  kind: QrcodeRecordType,
  id: string,
): Promise<void> {
  const data = { relationResourceId: id, relationResourceType: kind }
  const { quickResponseCodeID } = await useQrcodeStore().createQrcode({ data })
  screen.openRoute('qrcodeshow', { title, qrcodeValue: quickResponseCodeID })
}
