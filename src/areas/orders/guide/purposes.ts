import type { OrderOption } from '@/store/records/order'
import { askUser } from '@/ui/alert'

/** Texts of the guide for each option. */
export const PURPOSES = {
  create: { title: '我要下单', confirm: '确认下单', discardQuestion: '放弃下单?' },
  copy: { title: '我要下单', confirm: '确认下单', discardQuestion: '放弃下单?' },
  batchcreate: { title: '批量下单', confirm: '确认下单', discardQuestion: '放弃下单?' },
  modify: { title: '订单修改', confirm: '确认修改', discardQuestion: '放弃修改?' },
  modifyApproved: { title: '订单修改审核', confirm: '确认修改', discardQuestion: '放弃修改?' },
  modifyAndApprove: { title: '订单审核', confirm: '确认审核', discardQuestion: '放弃审核?' },
} as const satisfies Record<OrderOption, object>

/** Asks the user before discarding their input. */
export function confirmDiscard(option: OrderOption): Promise<boolean> {
  return askUser(PURPOSES[option].discardQuestion, '已填写的内容不会保存', {
    yes: '放弃',
    no: '继续填写',
    danger: true,
  })
}
