import { mapRows, pick, stepsOf, type FieldTitles } from './tables'

export const AUXILIARY_BILL_STATE_NAMES = {
  pas_new: '新建',
  pas_executing: '工作中',
  pas_done: '已完成',
  pas_cancelled: '已取消',
} as const

export type AuxiliaryBillState = keyof typeof AUXILIARY_BILL_STATE_NAMES

const steps = [
  AUXILIARY_BILL_STATE_NAMES.pas_new,
  AUXILIARY_BILL_STATE_NAMES.pas_executing,
  AUXILIARY_BILL_STATE_NAMES.pas_done,
]

const states = {
  pas_new: { listLabel: '新任务', color: 'color_task_status_new', step: 1, title: steps, time: {} },
  pas_executing: {
    listLabel: '工作中',
    color: 'color_task_status_executing',
    step: 2,
    title: steps,
    time: { executeTime: '开始时间' },
  },
  pas_done: {
    listLabel: '已完成',
    color: 'color_task_status_done',
    step: 3,
    title: steps,
    time: { doneTime: '完成时间' },
  },
  pas_cancelled: {
    listLabel: '已取消',
    color: 'color_task_status_terminated',
    step: 3,
    title: ['-', '-', AUXILIARY_BILL_STATE_NAMES.pas_cancelled],
    time: { cancelTime: '取消时间' },
  },
} as const

export const AUXILIARY_BILL_LIST_LABELS = pick(states, 'listLabel')
export const AUXILIARY_BILL_STATE_COLORS = pick(states, 'color')
export const AUXILIARY_BILL_STATE_STEPS = stepsOf(states)

export const AUXILIARY_BILL_FIELD_TITLES = titlesWith({ taskNo: '订单编号', projectName: '工程名称' })
export const AUXILIARY_BILL_FIELD_TITLES_NO_ORDER = titlesWith({})

function titlesWith(order: FieldTitles) {
  return mapRows(states, ({ time }): FieldTitles => ({
    auxiliaryNo: '辅助单号',
    ...order,
    createTime: '创建时间',
    ...time,
    tripTimes: '出车趟次',
    remark: '附加说明',
  }))
}
