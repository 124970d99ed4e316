import { mapRows, pick, stepsOf } from './tables'

const steps = ['新建', '施工中', '已完成'] as const
const planned = { arrangeTime: '计划时间' }

/** Pump tasks and pipe tasks share their states. */
const states = {
  ppts_new: { label: '新建', color: 'color_task_status_new', step: 1, title: steps, lastField: planned },
  ppts_executing: {
    label: '施工中',
    color: 'color_task_status_executing',
    step: 2,
    title: steps,
    lastField: { amount: '已泵方量' },
  },
  ppts_done: { label: '已完成', color: 'color_task_status_done', step: 3, title: steps, lastField: planned },
  ppts_cancelled: {
    label: '已取消',
    color: 'color_task_status_terminated',
    step: 3,
    title: ['-', '-', '已取消'],
    lastField: planned,
  },
} as const

export type PumpTaskState = keyof typeof states

export const PUMP_TASK_STATE_NAMES = pick(states, 'label')
export const PUMP_TASK_STATE_COLORS = pick(states, 'color')
export const PUMP_TASK_STATE_STEPS = stepsOf(states)
export const PUMP_TASK_FIELD_TITLES = mapRows(states, ({ lastField }) => ({
  taskNo: '订单编号',
  pumpTaskNo: '任务编号',
  createTime: '提交时间',
  pumpCarNo: '泵车编号',
  constructionSite: '施工部位',
  strengthNo: '强度标号',
  scheduledCa: '安排方量',
  ...lastField,
}))

export const PUMP_ORDER_FIELD_TITLES = {
  taskNo: '订单编号',
  projectName: '工程名称',
  constructionSite: '施工部位',
  arrangeTime: '安排开盘时间',
  stateCN: '订单状态',
  truckMountedPumpCount: '汽车泵数',
  fixedPumpCount: '固定泵数',
  pumpHeight: '泵送高度',
  pumpLength: '泵送长度',
  pumpArm: '泵车臂长',
  pumpElbowCount: '泵弯管数',
  scheduledCa: '安排方量',
} as const

/** The plant's own pumps, then the customer's. */
export const ORDER_PUMP_TYPE_NAMES = {
  ptpt_fixed: '固定泵',
  ptpt_car: '汽车泵',
  ptpt_selfprepare: '自备固定泵',
  ptpt_selfcar: '自备汽车泵',
} as const

export type OrderPumpType = keyof typeof ORDER_PUMP_TYPE_NAMES

/**
 * Requests contain the number of pumps in one field for each type. The order's record lists them by type in
 * `prdTaskPump`. Each row contains the field and its type.
 */
export const PUMP_COUNT_TYPES = [
  ['fixedPumpCount', 'ptpt_fixed'],
  ['truckMountedPumpCount', 'ptpt_car'],
  ['selfContainedPumpCount', 'ptpt_selfprepare'],
  ['scTruckMountedPumpCount', 'ptpt_selfcar'],
] as const satisfies readonly (readonly [string, OrderPumpType])[]
