import { computed, nextTick, ref, watch } from 'vue'
import { useDataLoader } from '@/common/page/useDataLoader'
import { useCachedRef } from '@/common/page/useCachedRef'
import type { WaybillState } from '@/config/vocabulary/waybills'
import { useStatiscustomerStore } from '@/store/modules/statiscustomer'
import { useOrderStore } from '@/store/modules/order'
import { useWaybillStore } from '@/store/modules/waybill'
import type { Order } from '@/store/records/order'
import type { Waybill } from '@/store/records/waybill'
import { LocalStore } from '@/util/localStore'

/** The last selected order. After it has ended, its index in the list determines which order is selected instead. */
interface SavedOrder {
  contractID: string
  taskID?: string
  orderActiveIndex: number
}

export interface SelectedOrder {
  readonly order: Order | undefined
  /** The order's open waybills; undefined until they have been loaded. */
  readonly waybills: readonly Waybill[] | undefined
  readonly waybill: Waybill | undefined
  /** Whether the waybills failed to load. */
  readonly failed: boolean
  /** For pull-to-refresh: waits until the waybills have been reloaded, and resolves to whether that succeeded. */
  waitForWaybills: () => Promise<boolean>
  selectOrder: (order: Order) => void
  /** Selects another waybill of the order, for as long as it is open. */
  selectWaybill: (waybill: Waybill) => void
}

const OPEN_STATES: WaybillState[] = [
  'ptds_waiting',
  'ptds_producing',
  'ptds_delivering',
  'ptds_delaying',
  'ptds_unloading',
]
const OPEN_WAYBILLS_QUERY = { sort: '-createTime', skip: 0, limit: -1, filter: { state: OPEN_STATES } }

/** The selected running order and its waybills. Both are updated with each new list of orders. */
export function useSelectedOrder(orders: () => readonly Order[] | undefined): SelectedOrder {
  const store = useStatiscustomerStore()
  const savedOrder = ref(LocalStore.readJson('activeOrderInfo', isSavedOrder) ?? undefined)
  const order = computed(() => findSelectedOrder(orders() ?? [], savedOrder.value))

  /** The open waybills by order ID, as last loaded. */
  const waybillsByOrder = useCachedRef<Readonly<Record<string, readonly Waybill[]>>>('waybills by order')
  const waybillRequest = useDataLoader(async (id: string, signal) => {
    const { data } = await store.fetchWaybillByOrder({ id, data: OPEN_WAYBILLS_QUERY, signal })
    waybillsByOrder.value = { ...waybillsByOrder.value, [id]: data }
  })
  const waybills = computed(() => waybillsByOrder.value?.[order.value?.taskID ?? ''])
  /** The ID of the selected waybill of each order. */
  const selectedIDs = useCachedRef<Readonly<Record<string, string>>>('selected waybills')
  const waybill = computed(() => {
    const selectedID = selectedIDs.value?.[order.value?.taskID ?? '']
    return waybills.value?.find(({ taskDetailID }) => taskDetailID === selectedID) ?? waybills.value?.[0]
  })

  function selectOrder({ contractID, taskID }: Order): void {
    const orderActiveIndex = (orders() ?? []).findIndex((other) => other.taskID === taskID)
    savedOrder.value = { contractID, taskID, orderActiveIndex }
    LocalStore.set('activeOrderInfo', JSON.stringify(savedOrder.value))
  }

  let loading: Promise<void> | undefined
  watch(
    [orders, order],
    ([, current]) => {
      if (!current) return
      selectOrder(current)
      useOrderStore().setOrderOID(current)
      // Reload the waybills with each new list of orders.
      loading = waybillRequest.load(current.taskID)
    },
    { immediate: true },
  )

  async function waitForWaybills(): Promise<boolean> {
    // The watcher above first has to request the waybills for the new list of orders.
    await nextTick()
    await loading
    return !waybillRequest.failed
  }

  function selectWaybill(selected: Waybill): void {
    if (order.value) selectedIDs.value = { ...selectedIDs.value, [order.value.taskID]: selected.taskDetailID }
    useWaybillStore().setWaybillOID(selected)
  }
  return {
    get order() {
      return order.value
    },
    get waybills() {
      return waybills.value
    },
    get waybill() {
      return waybill.value
    },
    get failed() {
      return waybillRequest.failed && !waybillRequest.busy
    },
    waitForWaybills,
    selectOrder,
    selectWaybill,
  }
}

/** Returns the last selected order. If it has ended, returns the order that is now at its index, or else the first. */
function findSelectedOrder(orders: readonly Order[], savedOrder: SavedOrder | undefined): Order | undefined {
  return (
    orders.find(({ taskID }) => taskID === savedOrder?.taskID) ??
    orders.find(
      ({ contractID }, index) => contractID === savedOrder?.contractID && index === savedOrder.orderActiveIndex,
    ) ??
    orders[0]
  )
}

function isSavedOrder(value: unknown): value is SavedOrder {
  const { contractID, orderActiveIndex } = (value ?? {}) as Partial<SavedOrder>
  return typeof contractID === 'string' && typeof orderActiveIndex === 'number'
}
