import { ARRANGED_ORDER_STATES } from '@/config/vocabulary/orders'
import { useCustomerStore } from '@/store/modules/customer'
import { useLoginStore } from '@/store/modules/login'
import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { notifyConflict } from '@/store/requests/updateRequests'
import { notify } from '@/store/notify'
import { askUser } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { notifyRecordChanged } from '../record/confirmUnchanged'

/** Whether the user is the order's contact at the site. */
export function isOnDuty({ contactMobileNo }: Order): boolean {
  return contactMobileNo === useLoginStore().getUserInfo?.mobileNo
}

/**
 * Asks the user to confirm, then makes them the order's site contact or ends that role. Resolves to true if they have
 * confirmed, even if the change fails.
 */
export async function changeDuty(order: Order): Promise<boolean> {
  const isLeaving = isOnDuty(order)
  const isConfirmed = await askUser(isLeaving ? '休班' : '当班', confirmationText(order, isLeaving))
  if (isConfirmed) await change(order, isLeaving).catch(DebugLog.log)
  return isConfirmed
}

/** Reloads the order first, because the contact may have changed. Continues even if the user leaves the screen. */
async function change({ taskID: id, contactMobileNo }: Order, isLeaving: boolean): Promise<void> {
  const { customerOnDuty, customerOffDuty } = useCustomerStore()
  const { data: current } = await useOrderStore().readOrder({ id }, { forSession: true })
  // Skip the request if the contact has already changed in the way that the user wants.
  if (isOnDuty(current) === isLeaving) {
    if (!ARRANGED_ORDER_STATES.includes(current.state)) return notifyConflict()
    if (current.contactMobileNo !== contactMobileNo) return notifyRecordChanged('现场联系人')
    await (isLeaving ? customerOffDuty({ id }) : customerOnDuty({ id }))
  }
  notify(isLeaving ? '休班成功' : '当班成功', 'success')
}

function confirmationText({ taskNo, contactName = '', contactMobileNo }: Order, isLeaving: boolean): string {
  if (isLeaving) return `确定不再是订单${taskNo}的现场联系人？`
  const currentContact = contactMobileNo ? `${contactName}（${contactMobileNo}）正在当班，` : ''
  return `${currentContact}确定成为订单${taskNo}的现场联系人？`
}
