import { shallowRef } from 'vue'
import { useRecord } from '@/common/record/useRecord'
import { useTaskplanStore } from '@/store/modules/taskplan'
import { askUser, showAlert } from '@/ui/alert'
import type { BatchPlan } from '@/store/records/order'

/** The plans of one contract, of several or of all, running ones first. */
export function usePlans(contracts: () => string | string[] | 'all' | Promise<string | string[] | 'all'>) {
  const store = useTaskplanStore()
  const held = shallowRef<{ plans: BatchPlan[] }>()

  const record = useRecord({
    async load() {
      held.value = undefined
      const scope = await contracts()
      const filter = scope === 'all' ? {} : { filter: { 'prdTask.contractID': scope } }
      // The server takes an empty list for every contract, so it is not asked at all then.
      const isNobody = !scope.length
      const data = { sort: 'state,-createTime', limit: -1, ...filter }
      held.value = { plans: isNobody ? [] : (await store.fetchOrderSchedules({ data })).data }
    },
    held: () => held.value,
  })

  async function remove({ sid }: BatchPlan): Promise<void> {
    if (!(await askUser('确认删除?', '该操作不可撤销!', { warns: true }))) return
    await store.deleteOrderSchedule({ id: sid })
    void record.refresh()
    showAlert({ title: '删除成功!', message: '该任务计划已被删除', kind: 'success', closesAfter: 2000 })
  }

  return { record, remove }
}
