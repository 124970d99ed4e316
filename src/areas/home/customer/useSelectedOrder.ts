import { computed, nextTick, ref, watch } from 'vue'
import { useAsyncData } from '@/common/charts/useAsyncData'
import { useSessionCache } from '@/common/page/useSessionCache'
import type { WaybillState } from '@/config/vocabulary/waybills'
import { useStatiscustomerStore } from '@/store/modules/statiscustomer'
import { useOrderStore } from '@/store/modules/order'
import { useWaybillStore } from '@/store/modules/waybill'
import type { Order } from '@/store/records/order'
import type { Waybill } from '@/store/records/waybill'
import { LocalStore } from '@/util/localStore'

/** The last selected order, and its index in the list, which selects another order after this one has ended. */
interface Place {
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
  show: (order: Order) => void
  /** Selects another waybill of the order, for as long as it is open. */
  pick: (waybill: Waybill) => void
}

const state: WaybillState[] = ['ptds_waiting', 'ptds_producing', 'ptds_delivering', 'ptds_delaying', 'ptds_unloading']
const LIVE_TRIPS = { sort: '-createTime', skip: 0, limit: -1, filter: { state } }

/** The selected running order and its waybills. Both are updated with each new list of orders. */
export function useSelectedOrder(orders: () => readonly Order[] | undefined): SelectedOrder {
  const store = useStatiscustomerStore()
  const place = ref(LocalStore.readJson('activeOrderInfo', isPlace) ?? undefined)
  const order = computed(() => orderAt(orders() ?? [], place.value))

  /** The waybills of each order, as last loaded. */
  const known = useSessionCache<Readonly<Record<string, readonly Waybill[]>>>('trips')
  const trips = useAsyncData(async (id: string, signal) => {
    const { data } = await store.fetchWaybillByOrder({ id, data: LIVE_TRIPS, signal })
    known.value = { ...known.value, [id]: data }
  })
  const waybills = computed(() => known.value?.[order.value?.taskID ?? ''])
  /** The selected waybill of each order, kept for the next visit. */
  const picks = useSessionCache<Readonly<Record<string, string>>>('picked loads')
  const waybill = computed(() => {
    const picked = picks.value?.[order.value?.taskID ?? '']
    return waybills.value?.find(({ taskDetailID }) => taskDetailID === picked) ?? waybills.value?.[0]
  })

  function show({ contractID, taskID }: Order): void {
    const orderActiveIndex = (orders() ?? []).findIndex((one) => one.taskID === taskID)
    place.value = { contractID, taskID, orderActiveIndex }
    LocalStore.set('activeOrderInfo', JSON.stringify(place.value))
  }

  let loading: Promise<void> | undefined
  watch(
    [orders, order],
    ([, current]) => {
      if (!current) return
      show(current)
      useOrderStore().setOrderOID(current)
      // Reload the waybills with each new list of orders.
      loading = trips.load(current.taskID)
    },
    { immediate: true },
  )

  async function waitForWaybills(): Promise<boolean> {
    await nextTick()
    await loading
    return !trips.failed
  }

  function pick(one: Waybill): void {
    if (order.value) picks.value = { ...picks.value, [order.value.taskID]: one.taskDetailID }
    useWaybillStore().setWaybillOID(one)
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
      return trips.failed && !trips.busy
    },
    waitForWaybills,
    show,
    pick,
  }
}

/** Returns the last selected order. After it has ended, returns the order that is now at its index. */
function orderAt(orders: readonly Order[], place: Place | undefined): Order | undefined {
  return (
    orders.find(({ taskID }) => taskID === place?.taskID) ??
    orders.find(({ contractID }, at) => contractID === place?.contractID && at === place.orderActiveIndex) ??
    orders[0]
  )
}

function isPlace(value: unknown): value is Place {
  const { contractID, orderActiveIndex } = (value ?? {}) as Partial<Place>
  return typeof contractID === 'string' && typeof orderActiveIndex === 'number'
}
