import { computed, shallowRef } from 'vue'
import { useScreen } from '@/app/useScreen'
import { useBottomActions } from '@/common/page/useBottomActions'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { showAlert } from '@/util/alert'
import { DebugLog } from '@/util/debugLog'

interface Arrangement<T extends { order: Order }> {
  title: string
  /** Loads the order and all that can be chosen for it. */
  load: (orderID: string | undefined) => Promise<T>
  /** One request for each row to save. */
  saves: (arranged: T) => (() => Promise<unknown>)[]
  /** Follows once every row is saved. */
  apply?: (order: Order) => Promise<unknown>
}

/** Sends people and pumps to an order. The choices stay until everything is saved; only then it counts as arranged. */
export function useArrangement<T extends { order: Order }>(arrangement: Arrangement<T>): ShownRecord<T> {
  const { title, load, saves, apply } = arrangement
  const orders = useOrderStore()
  const loaded = shallowRef<T>()
  const record = useRecord({
    load: async () => (loaded.value = await load(orders.getOrderOID)),
    held: () => loaded.value,
  })

  async function confirm(): Promise<void> {
    const arranged = loaded.value
    if (!arranged || !(await runInTurn(saves(arranged)))) return
    await apply?.(arranged.order)
    showAlert({ title, message: '安排成功', kind: 'success', closesAfter: 1000 })
    const { data } = await orders.readOrder({ id: arranged.order.taskID })
    orders.setOrderByOID(data)
    screen.goBack()
  }

  const hasWork = computed(() => loaded.value && (apply || saves(loaded.value).length > 0))
  const bottomButtons = useBottomActions({ 确认: confirm })
  const screen = useScreen(() => ({ title, back: true, ...(hasWork.value && { bottomButtons: bottomButtons.value }) }))
  return record
}

/** Saves one row after the other, also after a failure; resolves to whether all are saved. */
async function runInTurn(saves: readonly (() => Promise<unknown>)[]): Promise<boolean> {
  let isDone = true
  for (const save of saves) {
    try {
      await save()
    } catch (error) {
      DebugLog.log(error)
      isDone = false
    }
  }
  return isDone
}
