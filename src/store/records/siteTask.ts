import type { PipeTaskType } from '@/config/vocabulary/pipeTasks'
import type { PumpTaskState } from '@/config/vocabulary/pumpTasks'

/** Work at the site of an order, beside its deliveries. */
interface SiteTask {
  taskID: string
  taskNo: string
  projectName: string
  constructionSite?: string
  strengthNo?: string
  state: PumpTaskState
  pumpCarNo?: string
  pumpCarPlateNumber?: string
  /** Cubic metres. */
  scheduledCa?: number
  arrangeTime?: string
  createTime: string
}

/** The work of one pump car and its crew. */
export interface PumpTask extends SiteTask {
  pumpTaskID: string
  pumpTaskNo: string
  pumpCarID: string
  pumpmans?: { pumpmanID: string; pumpmanName?: string }[]
  /** The pumpman on duty on the pump car. */
  pumpCarOnDutyPumpmanID?: string
}

/** Pipes laid for one pump of an order. */
export interface PipeTask extends SiteTask {
  pipeTaskID: string
  pipeTaskNo?: string
  type: PipeTaskType
  /** The pump of the order that it serves. */
  taskPumpID?: string
  /** Metres, like the length. */
  pumpHeight?: number
  pumpLength?: number
  pumpElbowCount?: number
  pipemans?: { pipemanID: string }[]
}

export type PipeMeasures = Required<Pick<PipeTask, 'pumpHeight' | 'pumpLength' | 'pumpElbowCount'>>
