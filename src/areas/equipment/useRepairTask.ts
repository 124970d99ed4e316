import { routeParams } from '@/app/routeParams'
import { requireSupportedState } from '@/common/form/requireSupportedState'
import { usePlantRefresh } from '@/common/page/usePlantRefresh'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { useEquipmentStore } from '@/store/modules/equipment'
import type { RepairTask } from '@/store/records/repair'

/** Loads the repair whose number is in the route parameters, or the last opened one. */
export function useRepairTask(): ShownRecord<{ task: RepairTask }> {
  const equipment = useEquipmentStore()
  const { deviceMaintainNo = equipment.getRepairNo } = routeParams<'repairinfo'>()
  equipment.setRepairNo(deviceMaintainNo)
  const refreshPlant = usePlantRefresh()
  return useRecord({
    async load() {
      // Not needed by this screen. Keeps the plant's record current for the others.
      refreshPlant()
      await equipment.fetchRepairTaskInfo({ data: { deviceMaintainNo } })
      // If the requester has deleted the repair, this shows a message and goes back.
      requireSupportedState(equipment.getRepairTaskInfo !== undefined)
    },
    current() {
      const task = equipment.getRepairTaskInfo
      return task?.deviceMaintainNo === deviceMaintainNo ? { task } : undefined
    },
    preview() {
      const task = equipment.getAllRepairTasks.find((row) => row.deviceMaintainNo === deviceMaintainNo)
      return task && { task }
    },
  })
}
