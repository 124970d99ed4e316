import { ARRANGED_ORDER_STATES } from '@/config/vocabulary/orders'
import { useCustomerStore } from '@/store/modules/customer'
import { useLoginStore } from '@/store/modules/login'
import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { notifyConflict } from '@/store/requests/outcome'
import { notify } from '@/store/notify'
import { askUser } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { notifyRecordChanged } from '../record/confirmUnchanged'

/** Whether the user is the order's contact at the site. */
export function isOnDuty({ contactMobileNo }: Order): boolean {
  return contactMobileNo === useLoginStore().getUserInfo?.mobileNo
}

/** Makes the user the order's contact at the site, or ends that, if he agrees. Returns whether he did. */
export async function changeDuty(order: Order): Promise<boolean> {
  const leaves = isOnDuty(order)
  const isAgreed = await askUser(leaves ? '休班' : '当班', question(order, leaves))
  if (isAgreed) await change(order, leaves).catch(DebugLog.log)
  return isAgreed
}

/** Looks first who has the duty by now; as the change itself, that counts wherever the user is meanwhile. */
async function change({ taskID: id, contactMobileNo }: Order, leaves: boolean): Promise<void> {
  const { customerOnDuty, customerOffDuty } = useCustomerStore()
  const { data: now } = await useOrderStore().readOrder({ id }, { forSession: true })
  // Whoever has been relieved is off duty already.
  if (isOnDuty(now) === leaves) {
    if (!ARRANGED_ORDER_STATES.includes(now.state)) return notifyConflict()
    if (now.contactMobileNo !== contactMobileNo) return notifyRecordChanged('现场联系人')
    await (leaves ? customerOffDuty({ id }) : customerOnDuty({ id }))
  }
  notify(leaves ? '休班成功' : '当班成功', 'success')
}

function question({ taskNo, contactName = '', contactMobileNo }: Order, leaves: boolean): string {
  if (leaves) return `确定不再是订单${taskNo}的现场联系人？`
  const present = contactMobileNo ? `${contactName}（${contactMobileNo}）正在当班，` : ''
  return `${present}确定成为订单${taskNo}的现场联系人？`
}
