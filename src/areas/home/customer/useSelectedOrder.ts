import { computed, nextTick, ref, watch } from 'vue'
import { useDataLoader } from '@/common/page/useDataLoader'
import { untilNextChange, useCachedRef } from '@/common/page/useCachedRef'
import { getSignatureText } from '@/common/waybills/waybillState'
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
  /** Selects another waybill of the order, until it is signed or closed. */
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

  /**
   * The open waybills by order ID, as last loaded. They expire when the user signs for a load or reports a return, so
   * that its truck is not shown as unsigned.
   */
  const waybillsByOrder = useCachedRef<Readonly<Record<string, readonly Waybill[]>>>(
    'waybills by order',
    untilNextChange('waybillInfo:', 'message:'),
  )
  const waybillRequest = useDataLoader(
    async (id: string, signal) => {
      const { data } = await store.fetchWaybillByOrder({ id, data: OPEN_WAYBILLS_QUERY, signal })
      waybillsByOrder.value = { ...waybillsByOrder.value, [id]: data }
    },
    { autoReload: false },
  )
  const waybills = computed(() => waybillsByOrder.value?.[order.value?.taskID ?? ''])
  /** The waybill that the user has selected for each order, as it was at that time. */
  const selectedWaybills = useCachedRef<Readonly<Record<string, Waybill>>>('selected waybills')
  const waybill = computed(() =>
    findSelectedWaybill(waybills.value ?? [], selectedWaybills.value?.[order.value?.taskID ?? '']),
  )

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
    if (order.value) selectedWaybills.value = { ...selectedWaybills.value, [order.value.taskID]: selected }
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

/**
 * Returns the waybill that the user has selected, unless somebody has signed for it since. In that case, returns the next
 * one to sign for, so that the user doesn't sign for the same load again.
 */
function findSelectedWaybill(waybills: readonly Waybill[], selected: Waybill | undefined): Waybill | undefined {
  const unsigned = waybills.filter((waybill) => !getSignatureText(waybill))
  return (
    waybills.find(
      (waybill) =>
        waybill.taskDetailID === selected?.taskDetailID && getSignatureText(waybill) === getSignatureText(selected),
    ) ??
    // The newest trucks are first in the list, but the user is signing for those that wait at the site.
    (selected && unsigned.find(({ state }) => state === 'ptds_delaying' || state === 'ptds_unloading')) ??
    unsigned[0] ??
    waybills[0]
  )
}

function isSavedOrder(value: unknown): value is SavedOrder {
  const { contractID, orderActiveIndex } = (value ?? {}) as Partial<SavedOrder>
  return typeof contractID === 'string' && typeof orderActiveIndex === 'number'
}
