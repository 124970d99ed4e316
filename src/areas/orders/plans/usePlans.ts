import { shallowRef } from 'vue'
import { loadMissingPourWays } from '@/common/orders/pourWays'
import { useRecord } from '@/common/record/useRecord'
import { useTaskplanStore } from '@/store/modules/taskplan'
import { askUser, showAlert } from '@/ui/alert'
import type { BatchPlan } from '@/store/records/order'
import { isInBackground } from '@/store/requests/background'
import { requestInBatches } from '@/store/requests/query'

/**
 * Loads the plans of one project, of several or of all. Running plans come first, then the newest. `onReload` is called
 * when the user has reloaded the plans, but not after a reload in the background.
 */
export function usePlans(
  contracts: () => string | string[] | 'all' | Promise<string | string[] | 'all'>,
  onReload?: () => void,
) {
  const store = useTaskplanStore()
  const loaded = shallowRef<{ plans: BatchPlan[] }>()
  loadMissingPourWays()

  const record = useRecord({
    async load() {
      const isAutomatic = isInBackground()
      const scope = await contracts()
      loaded.value = { plans: await (Array.isArray(scope) ? fetchPlansOfMany(scope) : fetchPlans(scope)) }
      if (!isAutomatic) onReload?.()
    },
    current: () => loaded.value,
  })

  async function fetchPlans(scope: string | string[]): Promise<BatchPlan[]> {
    // Without an ID, the server would return the plans of all projects.
    if (!scope) return []
    const filter = scope === 'all' ? {} : { filter: { 'prdTask.contractID': scope } }
    return (await store.fetchOrderSchedules({ data: { sort: 'state,-createTime', limit: -1, ...filter } })).data
  }

  /** Sorts the plans again, because the server sorts each batch separately. */
  async function fetchPlansOfMany(contractIDs: string[]): Promise<BatchPlan[]> {
    const plans = await requestInBatches(contractIDs, fetchPlans)
    const compareAge = (a: BatchPlan, b: BatchPlan) => (b.createTime ?? '').localeCompare(a.createTime ?? '')
    return plans.sort((a, b) => a.state.localeCompare(b.state) || compareAge(a, b))
  }

  async function remove({ sid }: BatchPlan): Promise<void> {
    if (!(await askUser('确认删除?', '该操作不可撤销!', { danger: true }))) return
    await store.deleteOrderSchedule({ id: sid }).finally(() => {
      // Reload even after a failure, because the server may have deleted the plan although there was no response. Without
      // a loaded record, `useRecord` repeats this until it succeeds.
      loaded.value = undefined
      void record.refresh()
    })
    showAlert({ title: '删除成功!', message: '该任务计划已被删除', kind: 'success', closesAfter: 2000 })
  }

  return { record, remove }
}
