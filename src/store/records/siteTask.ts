import type { PipeTaskType } from '@/config/vocabulary/pipeTasks'
import type { PumpTaskState } from '@/config/vocabulary/pumpTasks'

/** A task at the site of an order, other than a delivery. */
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

/** A task for one pump car and its crew. */
export interface PumpTask extends SiteTask {
  pumpTaskID: string
  pumpTaskNo: string
  pumpCarID: string
  pumpmans?: { pumpmanID: string; pumpmanName?: string }[]
  /** The pumpman on duty on the pump car. */
  pumpCarOnDutyPumpmanID?: string
}

/** The task of laying pipes for one pump of an order. */
export interface PipeTask extends SiteTask {
  pipeTaskID: string
  pipeTaskNo?: string
  type: PipeTaskType
  /** The order's pump that the pipes are for. */
  taskPumpID?: string
  /** Metres, like the length. */
  pumpHeight?: number
  pumpLength?: number
  pumpElbowCount?: number
  pipemans?: { pipemanID: string }[]
}

export type PipeMeasurements = Required<Pick<PipeTask, 'pumpHeight' | 'pumpLength' | 'pumpElbowCount'>>
