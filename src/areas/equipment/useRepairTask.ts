import { routeParams } from '@/app/routeParams'
import { leaveUnlessServed } from '@/common/form/leaveUnlessServed'
import { needPlant } from '@/common/page/needPlant'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { useEquipmentStore } from '@/store/modules/equipment'
import type { RepairTask } from '@/store/records/repair'

/** The repair whose number the list has handed over, or else the one that was opened last. */
export function useRepairTask(): ShownRecord<{ task: RepairTask }> {
  const equipment = useEquipmentStore()
  const { deviceMaintainNo = equipment.getRepairNo } = routeParams<'repairinfo'>()
  equipment.setRepairNo(deviceMaintainNo)
  return useRecord({
    async load() {
      needPlant()
      await equipment.fetchRepairTaskInfo({ data: { deviceMaintainNo } })
      // The one who has asked for it may have deleted it.
      leaveUnlessServed(equipment.getRepairTaskInfo !== undefined)
    },
    held() {
      const task = equipment.getRepairTaskInfo
      return task?.deviceMaintainNo === deviceMaintainNo ? { task } : undefined
    },
    known() {
      const task = equipment.getAllRepairTasks.find((row) => row.deviceMaintainNo === deviceMaintainNo)
      return task && { task }
    },
  })
}
