import type { OrderOption } from '@/store/records/order'

/** Texts of the guide for each option. */
export const PURPOSES = {
  create: { title: '我要下单', confirm: '确认下单', discardQuestion: '放弃下单?' },
  copy: { title: '我要下单', confirm: '确认下单', discardQuestion: '放弃下单?' },
  batchcreate: { title: '批量下单', confirm: '确认下单', discardQuestion: '放弃下单?' },
  modify: { title: '订单修改', confirm: '确认修改', discardQuestion: '放弃修改?' },
  modifyApproved: { title: '订单修改审核', confirm: '确认修改', discardQuestion: '放弃修改?' },
  modifyAndApprove: { title: '订单审核', confirm: '确认审核', discardQuestion: '放弃审核?' },
} as const satisfies Record<OrderOption, object>
