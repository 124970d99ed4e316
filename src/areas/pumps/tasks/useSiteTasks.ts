import { usePlantRefresh } from '@/common/page/usePlantRefresh'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { useOrderStore } from '@/store/modules/order'
import { usePipeStore } from '@/store/modules/pipe'
import { usePumpStore } from '@/store/modules/pump'
import type { Order } from '@/store/records/order'
import type { PipeTask, PumpTask } from '@/store/records/siteTask'

/** Loads the selected pump task. */
export function usePumpTask(): ShownRecord<{ task: PumpTask }> {
  const pumps = usePumpStore()
  return useRecord({ load: () => pumps.fetchPumpTaskByOID({ id: pumps.getPumpTaskOID }), current: getStoredPumpTask })
}

/** Loads the selected pump task with its order, whose trucks supply the pump. */
export function usePumpTaskAndOrder(): ShownRecord<{ task: PumpTask; order: Order }> {
  const [pumps, orders] = [usePumpStore(), useOrderStore()]
  const refreshPlant = usePlantRefresh()
  return useRecord({
    async load() {
      refreshPlant()
      const { data } = await pumps.fetchPumpTaskByOID({ id: pumps.getPumpTaskOID })
      orders.setOrderOID(data)
      await orders.fetchOrderByOID({ id: data.taskID })
    },
    current() {
      const [task, order] = [getStoredPumpTask()?.task, orders.getOrderInfo]
      return task && order?.taskID === task.taskID ? { task, order } : undefined
    },
  })
}

function getStoredPumpTask(): { task: PumpTask } | undefined {
  const { getPumpTaskInfo: task, getPumpTaskOID } = usePumpStore()
  return task?.pumpTaskID === getPumpTaskOID ? { task } : undefined
}

/** Loads the selected pipe task, and selects its order. `onLoaded` is called each time the task has loaded. */
export function usePipeTask(onLoaded?: (task: PipeTask) => void): ShownRecord<{ task: PipeTask }> {
  const pipes = usePipeStore()
  const refreshPlant = usePlantRefresh()
  return useRecord({
    async load() {
      refreshPlant()
      const { data } = await pipes.fetchPipeTaskByOID({ id: pipes.getPipeTaskOID })
      useOrderStore().setOrderOID(data)
      onLoaded?.(data)
    },
    current() {
      const { getPipeTaskInfo: task, getPipeTaskOID } = pipes
      return task?.pipeTaskID === getPipeTaskOID ? { task } : undefined
    },
  })
}
