import { PUMP_TASK_STATE_COLORS, PUMP_TASK_STATE_STEPS, type PumpTaskState } from './pumpTasks'
import type { StepModel } from './tables'

/** Pipes are laid either in advance, which takes a single step, or on site. */
export const PIPE_TASK_TYPE_NAMES = {
  pptt_previous: '提前接管',
  pptt_during: '现场接管',
} as const

export type PipeTaskType = keyof typeof PIPE_TASK_TYPE_NAMES

/** Not used by any screen: the lists of pump and pipe tasks share `PUMP_TASK_STATE_COLORS`. */
export const PIPE_TASK_STATE_COLORS = PUMP_TASK_STATE_COLORS
export const PIPE_TASK_STEPS_DURING = PUMP_TASK_STATE_STEPS
export const PIPE_TASK_STEPS_PREVIOUS: Readonly<Record<PumpTaskState, StepModel>> = {
  ppts_new: { step: 1, title: ['新建', '已完成'] },
  ppts_executing: { step: 1, title: ['施工中', '已完成'] },
  ppts_done: { step: 2, title: ['新建', '已完成'] },
  ppts_cancelled: { step: 2, title: ['-', '已取消'] },
}

export const PIPE_TASK_FIELD_TITLES = {
  taskNo: '订单编号',
  projectName: '工程名称',
  pipeTaskNo: '任务编号',
  createTime: '提交时间',
  pipeType: '任务类型',
  pumpCarNo: '泵车编号',
  constructionSite: '施工部位',
  strengthNo: '强度标号',
  pumpHeight: '泵送高度',
  pumpLength: '泵送长度',
  pumpElbowCount: '泵弯管数',
  scheduledCa: '安排方量',
  arrangeTime: '计划时间',
} as const

export const PIPE_ORDER_FIELD_TITLES = {
  taskNo: '订单编号',
  projectName: '工程名称',
  constructionSite: '施工部位',
  arrangeTime: '安排开盘时间',
  stateCN: '订单状态',
  fixedPumpCount: '固定泵数',
  pumpHeight: '泵送高度',
  pumpLength: '泵送长度',
  pumpElbowCount: '泵弯管数',
  scheduledCa: '安排方量',
} as const
