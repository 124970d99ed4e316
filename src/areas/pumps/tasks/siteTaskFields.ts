import { getChanges } from '@/common/record/getChanges'
import type { Change } from '@/common/record/RecordChanges.vue'
import {
  PIPE_TASK_FIELD_TITLES,
  PIPE_TASK_STEPS_DURING,
  PIPE_TASK_STEPS_PREVIOUS,
  PIPE_TASK_TYPE_NAMES,
} from '@/config/vocabulary/pipeTasks'
import type { StepModel } from '@/config/vocabulary/tables'
import type { Order } from '@/store/records/order'
import type { PipeTask, PumpTask } from '@/store/records/siteTask'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { withUnit } from '@/util/values'

/** Returns an empty text for a missing measure, so that its row is still shown. */
export function formatMeasure(value: number | undefined, unit: string): string {
  return withUnit(value, unit) ?? ''
}

export function pumpTaskFields(task: PumpTask, { signVolume, reportCa }: Pick<Order, 'signVolume' | 'reportCa'>) {
  return { ...task, ...formatPlan(task), amount: `${signVolume ?? 0}方/${reportCa ?? 0}方` }
}

export function pipeTaskFields(task: PipeTask) {
  return {
    ...task,
    ...formatPlan(task),
    pipeType: pipeTypeName(task),
    pumpHeight: formatMeasure(task.pumpHeight, '米'),
    pumpLength: formatMeasure(task.pumpLength, '米'),
    pumpElbowCount: formatMeasure(task.pumpElbowCount, '个'),
  }
}

export function pipeTypeName({ type }: Pick<PipeTask, 'type'>): string {
  return PIPE_TASK_TYPE_NAMES[type] ?? PIPE_TASK_TYPE_NAMES.pptt_during
}

/** Tasks whose pipes are laid in advance have one step fewer. */
export function pipeTaskSteps({ type, state }: Pick<PipeTask, 'type' | 'state'>): StepModel | undefined {
  return (type === 'pptt_previous' ? PIPE_TASK_STEPS_PREVIOUS : PIPE_TASK_STEPS_DURING)[state]
}

/** Returns the fields that tell the crew when, where and how much to pump. */
export function getComparedFields({
  state,
  arrangeTime,
  constructionSite,
  pumpCarNo,
  scheduledCa,
}: PumpTask | PipeTask) {
  return { state, arrangeTime, constructionSite, pumpCarNo, scheduledCa }
}

/** Returns the differences between two versions of a task in the fields that `getComparedFields` returns. */
export function taskChanges(before: PumpTask | PipeTask, now: PumpTask | PipeTask): Change[] {
  const { pumpCarNo, constructionSite, scheduledCa, arrangeTime } = PIPE_TASK_FIELD_TITLES
  const titles = { pumpCarNo, constructionSite, scheduledCa, arrangeTime }
  return getChanges(titles, { ...before, ...formatPlan(before) }, { ...now, ...formatPlan(now) })
}

function formatPlan({ createTime, arrangeTime, scheduledCa }: PumpTask | PipeTask) {
  return {
    createTime: IsoDateUtil.time2LocalTime(createTime),
    arrangeTime: IsoDateUtil.time2LocalTime(arrangeTime),
    scheduledCa: scheduledCa ? `${scheduledCa}方` : '',
  }
}
