import { PURCHASE_DEMAND_STATE_NAMES, WAREHOUSE_RECEIPT_STATE_NAMES } from './audits'
import { ARRANGED_ORDER_STATES, LISTED_ORDER_STATES, OrderTables } from './orders'
import { RECONCILIATION_STATE_NAMES } from './reconciliation'
import { PIPE_TASK_TYPE_NAMES } from './pipeTasks'
import { PUMP_TASK_STATE_NAMES } from './pumpTasks'
import { SENT_WAYBILL_STATES, WAYBILL_STATE_NAMES } from './waybills'
import { AUXILIARY_BILL_STATE_NAMES } from './auxiliaryBills'
import { MATERIAL_RECEIPT_STATE_NAMES } from './materialReceipts'
import { REPAIR_ARRANGE_NAMES, REPAIR_CAUSE_NAMES, REPAIR_STATE_NAMES } from './repairs'

/** An option of a filter sheet. Saved selections are matched by `name`. */
export interface FilterOption {
  readonly name: string
  /** A custom period holds its first and last day. */
  readonly value: string | readonly [first: string, last: string]
  readonly isSelected?: boolean
}

export type FilterOptions = readonly FilterOption[]

const all: FilterOption = { name: '全部', value: 'all' }
const custom: FilterOption = { name: '自定义', value: ['', ''] }
const today: FilterOption = { name: '今天', value: 'today' }
/** These periods include days before and after today. */
const aroundToday = options({ in3days: '近3天内', in10days: '近10天内', in30days: '近30天内' })

export const FILTER_PERIODS_AHEAD: FilterOptions = [
  all,
  today,
  { name: '明天', value: 'tomorrow' },
  ...aroundToday,
  custom,
]
export const FILTER_PERIODS_PAST: FilterOptions = [
  all,
  today,
  { name: '昨天', value: 'yesterday' },
  ...aroundToday,
  custom,
]

export const FILTER_ORDER_STATES_ALL = options(OrderTables.order_status, [...LISTED_ORDER_STATES, 'pts_cancelled'])
export const FILTER_ORDER_STATES_ACTIVE: FilterOptions = [
  all,
  ...options(OrderTables.order_status, ['pts_arranging', ...ARRANGED_ORDER_STATES]),
]
export const FILTER_ORDER_STATES_FROM_PROPORTIONING: FilterOptions = [
  all,
  ...options(OrderTables.order_status, ARRANGED_ORDER_STATES),
]
export const FILTER_SCHEDULE_STATES: FilterOptions = [all, ...options(OrderTables.order_schedule_status)]

/** The list filters by name; the values only have to differ from "all". */
export const FILTER_PROPORTION_STATES: FilterOptions = [
  all,
  { name: '待配比', value: 'previous' },
  { name: '已启用', value: 'during' },
  { name: '停用中', value: 'during' },
]

export const FILTER_WAYBILL_STATES: FilterOptions = [all, ...options(WAYBILL_STATE_NAMES, SENT_WAYBILL_STATES)]
export const FILTER_RECONCILIATION_STATES: FilterOptions = [all, ...options(RECONCILIATION_STATE_NAMES)]

export const FILTER_PUMP_TASK_STATES: FilterOptions = [
  all,
  ...options({ ...PUMP_TASK_STATE_NAMES, ppts_executing: '工作中' }),
]
export const FILTER_PIPE_TASK_STATES = FILTER_PUMP_TASK_STATES
export const FILTER_PIPE_TASK_TYPES: FilterOptions = [all, ...options(PIPE_TASK_TYPE_NAMES)]

export const FILTER_AUXILIARY_BILL_STATES: FilterOptions = [all, ...options(AUXILIARY_BILL_STATE_NAMES)]
export const FILTER_MATERIAL_RECEIPT_STATES: FilterOptions = [all, ...options(MATERIAL_RECEIPT_STATE_NAMES)]

export const FILTER_REPAIR_STATES: FilterOptions = [all, ...options(REPAIR_STATE_NAMES)]
export const FILTER_REPAIR_ARRANGE_STATES: FilterOptions = [
  all,
  ...options(REPAIR_ARRANGE_NAMES),
  ...options(REPAIR_STATE_NAMES, [
    'edms_maintaining',
    'edms_maintained',
    'edms_acceptance_pass',
    'edms_acceptance_not_pass',
  ]),
]
export const FILTER_REPAIR_CAUSES: FilterOptions = [all, ...options(REPAIR_CAUSE_NAMES)]

export const FILTER_RECOGNITION_RESULTS: FilterOptions = [all, { name: '识别成功', value: 'true' }]

export const FILTER_PURCHASE_DEMAND_STATES: FilterOptions = [
  all,
  ...options(PURCHASE_DEMAND_STATE_NAMES, ['wmps_in_the_application', 'wmps_pass', 'wmps_not_pass']),
]
const receiptStates = { ...WAREHOUSE_RECEIPT_STATE_NAMES, wuabs_audit_failed: '审核不通过' }
export const FILTER_WAREHOUSE_USE_STATES: FilterOptions = [
  all,
  ...options(receiptStates, ['wuabs_stay_audit', 'wuabs_stay_grant', 'wuabs_audit_failed']),
]
export const FILTER_WAREHOUSE_BACK_STATES: FilterOptions = [
  all,
  ...options(receiptStates, ['wuabs_stay_audit', 'wuabs_stay_back', 'wuabs_audit_failed']),
]

/** Creates one option per code, or per entry of the table if no codes are given. */
function options<C extends string>(names: Readonly<Record<C, string>>, codes?: readonly C[]): FilterOptions {
  return (codes ?? (Object.keys(names) as C[])).map((code) => ({ name: names[code], value: code }))
}
