import type { RepairTask } from '@/store/records/repair'
import { readDate } from '@/util/dateUtil'
import { IsoDateUtil } from '@/util/isoDateUtil'

const { time2LocalTime } = IsoDateUtil

/**
 * Returns the texts of a repair's fields. If the repair was restarted, its previous end is hidden unless `showsLastEnd`
 * is set.
 */
export function repairFields(task: RepairTask, { showsLastEnd = false } = {}) {
  const { maintainTime, serviceEndTime, repairTime } = task
  const showsEnd = showsLastEnd || readDate(maintainTime).isBefore(readDate(serviceEndTime))
  return {
    deviceMaintainNo: task.deviceMaintainNo,
    deviceNo: task.deviceNo || null,
    deviceName: task.deviceName || null,
    maintainUserName: task.maintainUserName || null,
    createTime: time2LocalTime(task.createTime) || null,
    maintainTypeName: task.maintainTypeName || null,
    maintainPart: task.maintainPart,
    remark: task.remark || '无',
    serviceUserName: task.serviceUserName || null,
    serviceRemark: task.serviceRemark || null,
    maintainTime: time2LocalTime(maintainTime) || null,
    serviceEndTime: (showsEnd && time2LocalTime(serviceEndTime)) || null,
    repairTime: showsEnd && repairTime ? `${repairTime}小时` : null,
    auditUserName: task.auditUserName || null,
    auditRemark: task.auditRemark || null,
    fleetAuditUserName: task.fleetAuditUserName || null,
    fleetAuditRemark: task.fleetAuditRemark || null,
  }
}

/** Returns the fields on which the user's decision about a repair is based. */
export function getComparedRepairFields({ task }: { task: RepairTask }) {
  return { ...repairFields(task), state: task.state }
}
