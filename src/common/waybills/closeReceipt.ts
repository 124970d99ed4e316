import { useMaterialdriverStore } from '@/store/modules/materialdriver'
import type { MaterialReceipt } from '@/store/records/materialReceipt'
import { notify } from '@/store/notify'
import { askUser } from '@/ui/alert'

/** Asks the driver to confirm, then cancels a delivery of material. Resolves to false if the driver declines. */
export async function cancelReceipt({ sid }: MaterialReceipt): Promise<boolean> {
  if (!(await askUser('撤销货单', '确定撤销货单？', { danger: true }))) return false
  await useMaterialdriverStore().cancelMaterialReceipt({ data: { sid } })
  notify('撤销货单成功', 'success')
  return true
}

/**
 * Asks the driver to confirm, then completes a delivery. Resolves to false if the driver declines, if the plant has not
 * weighed the empty truck yet, or if the delivery has no departure time.
 */
export async function completeReceipt({ sid, deliveryTime, mixerTareWeight = 0 }: MaterialReceipt): Promise<boolean> {
  if (!deliveryTime || !(mixerTareWeight > 0)) {
    notify('过磅皮重需要大于0才能完成货单')
    return false
  }
  if (!(await askUser('完成货单', '确定完成货单？'))) return false
  await useMaterialdriverStore().modifyMaterialReceiptState({ data: { sid, state: 'mrs_completed' } })
  notify('完成货单成功', 'success')
  return true
}
