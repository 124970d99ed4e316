import { useCustomerStore } from '@/store/modules/customer'
import { useLoginStore } from '@/store/modules/login'
import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { tell } from '@/store/tell'
import { askUser } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'

/** Whether the user is the order's contact at the site. */
export function isOnDuty({ contactMobileNo }: Order): boolean {
  return contactMobileNo === useLoginStore().getUserInfo?.mobileNo
}

/**
 * Asks the user, then makes him the order's contact at the site or ends that. If somebody else has taken over meanwhile,
 * he is asked again. Returns whether anything may have changed.
 */
export async function changeDuty(seen: Order): Promise<boolean> {
  const customers = useCustomerStore()
  const leaves = isOnDuty(seen)
  const title = leaves ? '休班' : '当班'
  const done = () => tell(`${title}成功`, 'success')
  if (!(await askUser(title, question(seen, leaves)))) return false
  const { data: order } = await useOrderStore().readOrder({ id: seen.taskID })
  const change = leaves ? customers.customerOffDuty : customers.customerOnDuty
  if (isOnDuty(order) !== leaves) done()
  else if (order.contactMobileNo !== seen.contactMobileNo) await changeDuty(order)
  else await change({ id: order.taskID }).then(done, DebugLog.log)
  return true
}

function question({ taskNo, contactName = '', contactMobileNo }: Order, leaves: boolean): string {
  if (leaves) return `确定不再是订单${taskNo}的现场联系人？`
  const present = contactMobileNo ? `${contactName}（${contactMobileNo}）正在当班，` : ''
  return `${present}确定成为订单${taskNo}的现场联系人？`
}
