import { useCustomerStore } from '@/store/modules/customer'
import { useLoginStore } from '@/store/modules/login'
import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { tell } from '@/store/tell'
import { askUser } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { isAsSeen } from '../record/isAsSeen'

/** Whether the user is the order's contact at the site. */
export function isOnDuty({ contactMobileNo }: Order): boolean {
  return contactMobileNo === useLoginStore().getUserInfo?.mobileNo
}

/** Makes the user the order's contact at the site, or ends that, if he agrees. Returns whether he did. */
export async function changeDuty(order: Order): Promise<boolean> {
  const { customerOnDuty, customerOffDuty } = useCustomerStore()
  const leaves = isOnDuty(order)
  const title = leaves ? '休班' : '当班'
  const record = {
    held: order,
    async refresh() {
      this.held = (await useOrderStore().readOrder({ id: order.taskID })).data
      return true
    },
  }
  /** Who ends his duty need not know who has it by now. */
  const inView = ({ contactMobileNo }: Order) => (leaves ? {} : { contactMobileNo })
  let isAgreed = false
  const agrees = async () => (isAgreed = await askUser(title, question(order, leaves)))
  if (await isAsSeen(record, '现场联系人', inView, agrees)) {
    const done = () => tell(`${title}成功`, 'success')
    const change = leaves ? customerOffDuty : customerOnDuty
    // He may have been relieved meanwhile.
    if (isOnDuty(record.held) !== leaves) done()
    else await change({ id: order.taskID }).then(done, DebugLog.log)
  }
  return isAgreed
}

function question({ taskNo, contactName = '', contactMobileNo }: Order, leaves: boolean): string {
  if (leaves) return `确定不再是订单${taskNo}的现场联系人？`
  const present = contactMobileNo ? `${contactName}（${contactMobileNo}）正在当班，` : ''
  return `${present}确定成为订单${taskNo}的现场联系人？`
}
