import { routeParams } from '@/app/routeParams'
import { keepForSession } from '@/common/page/keepForSession'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { needPlant } from '@/common/orders/plant'
import { useEquipmentStore } from '@/store/modules/equipment'
import type { RepairTask } from '@/store/records/repair'

/** Kept for the way back from the form that changes the repair, on which the number is not handed over. */
const lastOpened = keepForSession<string>()

/** The repair whose number the list has handed over; `along` loads what else the screen needs. */
export function useRepairTask(along?: () => void): ShownRecord<{ task: RepairTask }> {
  const equipment = useEquipmentStore()
  const { deviceMaintainNo = lastOpened.get() ?? '' } = routeParams<'repairinfo'>()
  lastOpened.set(deviceMaintainNo)
  return useRecord({
    load() {
      needPlant()
      along?.()
      return equipment.fetchRepairTaskInfo({ data: { deviceMaintainNo } })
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
