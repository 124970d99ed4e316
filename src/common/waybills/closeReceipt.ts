import { useMaterialdriverStore } from '@/store/modules/materialdriver'
import type { MaterialReceipt } from '@/store/records/materialReceipt'
import { notify } from '@/store/notify'
import { askUser } from '@/ui/alert'

/** Withdraws a delivery of material after the driver has confirmed it. Returns whether that was done. */
export async function cancelReceipt({ sid }: MaterialReceipt): Promise<boolean> {
  if (!(await askUser('撤销货单', '确定撤销货单？', { danger: true }))) return false
  await useMaterialdriverStore().cancelMaterialReceipt({ data: { sid } })
  notify('撤销货单成功', 'success')
  return true
}

/**
 * Completes a delivery after the driver has confirmed it. The plant must have weighed the truck full and empty. Returns
 * whether that was done.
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
