import type { RepairCause, RepairState } from '@/config/vocabulary/repairs'

/** The repair of a device, from the request to the final inspection. Times are strings. */
export interface RepairTask {
  sid: string
  /** Number of the repair. The user who requests the repair chooses it. */
  deviceMaintainNo: string
  deviceSid: string
  deviceNo?: string
  deviceName?: string
  /** Name of the user who requests the repair. */
  maintainUserName?: string
  createTime: string
  maintainType: RepairCause
  maintainTypeName?: string
  maintainPart: string
  /** Description of the fault by the user who requests the repair. */
  remark?: string
  /** Id of the repairman. */
  serviceUser?: string
  serviceUserName?: string
  serviceRemark?: string
  /** Start of the repair. */
  maintainTime?: string
  serviceEndTime?: string
  /** Hours. */
  repairTime?: number
  /** Id of the inspector, who accepts or rejects the repair. */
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

/** A project or task of the patrols. Its fields are not defined yet. */
export type PatrolRecord = Record<string, unknown>
