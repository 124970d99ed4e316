import type { RepairState, RepairListMode } from './repairs'
import type { CarState } from './cars'
import type { OrderState } from './orders'
import type { PumpTaskState } from './pumpTasks'
import type { WaybillState } from './waybills'
import type { AuxiliaryBillState } from './auxiliaryBills'
import type { MaterialReceiptState } from './materialReceipts'

/** A button without its action, which is added by the screen that shows it. */
export interface StateButton {
  readonly title: ButtonTitle
  /** Not used by the app. Screens assign the action by the title. */
  readonly name?: string
  readonly rightName?: string
}

type Bars<State extends string> = Readonly<Record<State, readonly StateButton[]>>

const buttons = {
  电话: { name: 'callPhone' },
  历史消息: { name: 'history' },
  定位: { name: 'location' },
  异常反馈: { name: 'report' },
  发送: {},
  开始导航: {},

  报修: {},
  维修完成: {},
  卸料开始: {},
  货单剩退: {},
  货单签收: {},
  货单小票: { name: 'go2WaybillPDFViewer', rightName: 'construction-login.goto-waybill-pdf' },

  审核: { name: 'approveForOrder', rightName: 'salesman-login.approve-order' },
  审核通过: { name: 'approvePassForOrder', rightName: 'salesman-login.approve-order' },
  撤销审核: { name: 'unapproveForOrder', rightName: 'salesman-login.unapprove-order' },
  修改审核: { name: 'modifyApprovedOrder', rightName: 'salesman-login.approve-order' },
  修改: { name: 'modifyForOrder', rightName: '%group-login%.add-order' },
  变更: { name: 'alterForOrder', rightName: '%group-login%.add-order' },
  恢复供应: { name: 'restoreForOrder' },
  报方: { name: 'amountReport' },
  任务配比: { name: 'go2ProportionPDF', rightName: 'construction-login.goto-proportion-pfd' },

  开始任务: { name: 'beginwork' },
  完成任务: { name: 'finishwork' },
  泵送就绪: {},
  接管完成: {},

  撤销: {},
  完成: {},

  修改送修单: {},
  删除送修: {},
  承修开始: {},
  重新维修: {},
  承修完成: {},
  验收不通过: {},
  验收通过: {},
} satisfies Record<string, { name?: string; rightName?: string }>

export type ButtonTitle = keyof typeof buttons

export const COMMON_BUTTONS = {
  broadcasting: bar('发送'),
  throwException: bar('发送'),
  navigation: bar('开始导航'),
  location: bar('定位'),
  viewinfo: bar('电话', '历史消息'),
}

const locatable = bar('电话', '历史消息', '定位')
const closed = bar('电话', '历史消息')

/** Buttons for managers, dispatchers and the material group, who take no part in the delivery. */
export const WAYBILL_VIEWER_BUTTONS: Bars<WaybillState> = {
  ptds_waiting: locatable,
  ptds_producing: locatable,
  ptds_delivering: locatable,
  ptds_delaying: locatable,
  ptds_unloading: locatable,
  ptds_returning: locatable,
  ptds_completed: locatable,
  ptds_cancelled: closed,
}

const waybillReport = report('driver-login.waybill-report')

/** Buttons for drivers and for the fleet group. */
export const WAYBILL_DRIVER_BUTTONS: Bars<WaybillState> = {
  ptds_waiting: bar('电话'),
  ptds_producing: bar('电话'),
  ptds_delivering: bar('电话', '定位', waybillReport, '卸料开始'),
  ptds_delaying: bar('电话', waybillReport, '定位', '卸料开始'),
  ptds_unloading: bar('电话', '定位', waybillReport, '货单剩退'),
  ptds_returning: bar('电话', '定位', waybillReport),
  ptds_completed: closed,
  ptds_cancelled: closed,
}

export const WAYBILL_CUSTOMER_BUTTONS: Bars<WaybillState> = {
  ptds_waiting: locatable,
  ptds_producing: locatable,
  ptds_delivering: locatable,
  ptds_delaying: bar('电话', '历史消息', '货单小票', '货单签收'),
  ptds_unloading: bar('电话', '历史消息', '货单小票', '货单签收'),
  ptds_returning: bar('电话', '历史消息', '货单小票'),
  ptds_completed: bar('电话', '历史消息', '货单小票'),
  ptds_cancelled: closed,
}

export const MATERIAL_CAR_BUTTONS = { common: bar('定位') }

const inService = bar('定位', '报修')

/** Buttons on the page that shows drivers their own truck. No other table has the state `recycling`. */
export const CAR_STATE_BUTTONS: Bars<CarState | 'recycling'> = {
  scst_in: inService,
  scst_suspended: inService,
  scst_queuing: inService,
  scst_loading: inService,
  scst_delivering: inService,
  scst_waiting: inService,
  scst_unloading: inService,
  scst_returning: inService,
  recycling: inService,
  scst_maintenance: bar('定位', '维修完成'),
  scst_offduty: [],
  scst_disabled: [],
}

const orderReport = report('construction-login.order-report')

const managerBars: Partial<Bars<OrderState>> = {
  pts_signing: bar('电话', '审核', '审核通过'),
  pts_arranging: bar('电话', '撤销审核'),
}

/** Role groups without an entry get no buttons. */
export const ORDER_BUTTONS_BY_GROUP: Readonly<
  Record<'senior' | 'scheduler' | 'sale' | 'customer', Partial<Bars<OrderState>>>
> = {
  senior: managerBars,
  scheduler: managerBars,
  sale: {
    pts_signing: bar('电话', '修改', '审核', '审核通过'),
    pts_arranging: bar('电话', '修改审核', '撤销审核'),
    pts_proportioning: bar('电话', '变更'),
    pts_progressing: bar('电话', '变更'),
    pts_opening: bar('电话'),
    pts_suspending: bar('电话'),
    pts_completed: closed,
    pts_cancelled: closed,
  },
  customer: {
    pts_signing: bar('电话', orderReport, '修改'),
    pts_arranging: bar('电话', orderReport, '修改'),
    pts_proportioning: bar('电话', orderReport, '变更'),
    pts_progressing: bar('电话', orderReport, '变更'),
    pts_opening: bar('电话', orderReport, '任务配比', '报方'),
    pts_suspending: bar('电话', orderReport, '任务配比', '恢复供应'),
    pts_completed: bar('电话', '历史消息', '任务配比'),
    pts_cancelled: bar('电话', '历史消息', '任务配比'),
  },
}

const auxiliaryReport = report('driver-login.auxiliary-report')

export const AUXILIARY_BILL_BUTTONS: Bars<AuxiliaryBillState> = {
  pas_new: bar('电话', '定位', auxiliaryReport, '开始任务'),
  pas_executing: bar('定位', '电话', auxiliaryReport, '完成任务'),
  pas_done: bar('电话'),
  pas_cancelled: bar('电话'),
}

const pumpReport = report('pump-login.task-report')

export const PUMP_TASK_BUTTONS: Bars<PumpTaskState> = {
  ppts_new: bar('电话', '定位', pumpReport, '泵送就绪'),
  ppts_executing: bar('电话', '定位', pumpReport, '完成任务'),
  ppts_done: bar('历史消息'),
  ppts_cancelled: bar('历史消息'),
}

const pipeReport = report('pipe-login.task-report')

/** Buttons of tasks whose pipes are laid on site. */
export const PIPE_TASK_BUTTONS: Bars<PumpTaskState> = {
  ppts_new: bar('电话', pipeReport, '开始任务'),
  ppts_executing: bar('电话', pipeReport, '完成任务'),
  ppts_done: [],
  ppts_cancelled: [],
}

const layingPipes = bar('电话', pipeReport, '接管完成')

/** Buttons of tasks whose pipes are laid in advance, which takes a single step. */
export const PIPE_TASK_BUTTONS_PREVIOUS: Bars<PumpTaskState> = {
  ppts_new: layingPipes,
  ppts_executing: layingPipes,
  ppts_done: [],
  ppts_cancelled: [],
}

export const MATERIAL_RECEIPT_BUTTONS: Bars<MaterialReceiptState> = {
  mrs_signing: bar('撤销'),
  mrs_not_pass: [],
  mrs_transportation: [],
  mrs_waiting: [],
  mrs_unloading: [],
  mrs_back: bar('完成'),
  mrs_completed: [],
}

const requesterButtons: Partial<Bars<RepairState>> = { edms_waiting_maintain: bar('删除送修', '修改送修单') }

/** A repair goes from the user who requests it to the repairman, and then to the inspector. */
export const REPAIR_BUTTONS: Readonly<Partial<Record<RepairListMode, Partial<Bars<RepairState>>>>> = {
  repairmanage: requesterButtons,
  repairapply: requesterButtons,
  repairservice: {
    edms_waiting_maintain: bar('承修开始'),
    edms_maintaining: bar('承修完成'),
    edms_acceptance_not_pass: bar('重新维修'),
  },
  repaircheck: { edms_maintained: bar('验收不通过', '验收通过') },
}

function bar(...entries: (Exclude<ButtonTitle, '异常反馈'> | StateButton)[]): readonly StateButton[] {
  return entries.map((entry) => (typeof entry === 'string' ? { title: entry, ...buttons[entry] } : entry))
}

/** Creates the button for reporting problems. Each type of record has its own right for it. */
function report(rightName: string): StateButton {
  return { title: '异常反馈', ...buttons.异常反馈, rightName }
}
