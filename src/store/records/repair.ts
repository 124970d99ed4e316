import type { RepairCause, RepairState } from '@/config/vocabulary/repairs'

/** A broken device from the request to the acceptance of its repair; times are texts. */
export interface RepairTask {
  sid: string
  /** Chosen by the person who asks for the repair. */
  deviceMaintainNo: string
  deviceSid: string
  deviceNo?: string
  deviceName?: string
  maintainUserName?: string
  createTime: string
  maintainType: RepairCause
  maintainTypeName?: string
  maintainPart: string
  /** The fault, in the words of the person who reports it. */
  remark?: string
  /** The repairman. */
  serviceUser?: string
  serviceUserName?: string
  serviceRemark?: string
  maintainTime?: string
  serviceEndTime?: string
  /** Hours. */
  repairTime?: number
  /** The person who accepts the repair. */
  auditUser?: string
  auditUserName?: string
  auditRemark?: string
  fleetAuditUserName?: string
  fleetAuditRemark?: string
  state: RepairState
  stateName?: string
}

export interface EquipmentDevice {
  sid: string
  deviceName?: string
  deviceNo?: string
}

/** A project or a task of the device patrols, whose fields are still to be settled. */
export type PatrolRecord = Record<string, unknown>
