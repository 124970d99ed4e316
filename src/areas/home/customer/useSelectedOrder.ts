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
  /** The waybills that the user has chosen, one for each order, with their signatures at that time. The latest is first. */
  waybills?: { taskID: string; taskDetailID: string; signature: string }[]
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
  /** Selects another waybill of the order, until somebody signs for it or its trip ends. */
  selectWaybill: (waybill: Waybill) => void
}

const MAX_SAVED_WAYBILLS = 20

/** The states of open waybills, in the order in which the site signs for them, with the time when each state began. */
const OPEN_STATES: Partial<Record<WaybillState, keyof Waybill>> = {
  ptds_unloading: 'startUnloadTime',
  ptds_delaying: 'arriveTime',
  ptds_delivering: 'endProductionTime',
  ptds_producing: 'startProductionTime',
  ptds_waiting: 'createTime',
}
const OPEN_WAYBILLS_QUERY = { sort: '-createTime', skip: 0, limit: -1, filter: { state: Object.keys(OPEN_STATES) } }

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
  const waybill = computed(() => {
    const chosen = savedOrder.value?.waybills?.find(({ taskID }) => taskID === order.value?.taskID)
    const isChosen = (open: Waybill) =>
      open.taskDetailID === chosen?.taskDetailID && getSignatureText(open) === chosen.signature
    return waybills.value?.find(isChosen) ?? findNextToSign(waybills.value ?? [])
  })

  function selectOrder({ contractID, taskID }: Order): void {
    const orderActiveIndex = (orders() ?? []).findIndex((other) => other.taskID === taskID)
    save({ ...savedOrder.value, contractID, taskID, orderActiveIndex })
  }

  function save(selection: SavedOrder): void {
    savedOrder.value = selection
    LocalStore.set('activeOrderInfo', JSON.stringify(selection))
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
    const { taskID, taskDetailID } = selected
    const others = savedOrder.value?.waybills?.filter((chosen) => chosen.taskID !== taskID) ?? []
    const waybills = [{ taskID, taskDetailID, signature: getSignatureText(selected) }, ...others]
    if (savedOrder.value) save({ ...savedOrder.value, waybills: waybills.slice(0, MAX_SAVED_WAYBILLS) })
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
 * Returns the unsigned waybill whose truck has been unloading for the longest time. If no truck is unloading, the next one
 * is a truck that waits at the site, then one on the road.
 */
function findNextToSign(waybills: readonly Waybill[]): Waybill | undefined {
  const states = Object.keys(OPEN_STATES)
  const getRank = (waybill: Waybill) => {
    const since = waybill[OPEN_STATES[waybill.state] ?? 'createTime'] ?? waybill.createTime
    return [getSignatureText(waybill) ? 1 : 0, states.indexOf(waybill.state), since].join(' ')
  }
  return [...waybills].sort((one, other) => getRank(one).localeCompare(getRank(other)))[0]
}

function isSavedOrder(value: unknown): value is SavedOrder {
  const { contractID, orderActiveIndex } = (value ?? {}) as Partial<SavedOrder>
  return typeof contractID === 'string' && typeof orderActiveIndex === 'number'
}
