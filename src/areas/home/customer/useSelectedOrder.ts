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

/** The order that the customer looked at last, and its position in the list, for the time when it is over. */
interface Place {
  contractID: string
  taskID?: string
  orderActiveIndex: number
}

export interface SelectedOrder {
  readonly order: Order | undefined
  /** The order's trucks under way; undefined until they have been loaded. */
  readonly waybills: readonly Waybill[] | undefined
  readonly waybill: Waybill | undefined
  /** The trucks could not be loaded. */
  readonly failed: boolean
  /** For a pull: waits for the trucks that a new list of orders asks for, and returns whether they came. */
  answered: () => Promise<boolean>
  show: (order: Order) => void
  /** Shows another truck of the order, for as long as it is on its way. */
  pick: (waybill: Waybill) => void
}

const state: WaybillState[] = ['ptds_waiting', 'ptds_producing', 'ptds_delivering', 'ptds_delaying', 'ptds_unloading']
const LIVE_TRIPS = { sort: '-createTime', skip: 0, limit: -1, filter: { state } }

/** The running order in view with its trucks. Both are updated with each new list of orders. */
export function useSelectedOrder(orders: () => readonly Order[] | undefined): SelectedOrder {
  const store = useStatiscustomerStore()
  const place = ref(LocalStore.readJson('activeOrderInfo', isPlace) ?? undefined)
  const order = computed(() => orderAt(orders() ?? [], place.value))

  /** The trucks of each order, as they were when it was last in view. */
  const known = useSessionCache<Readonly<Record<string, readonly Waybill[]>>>('trips')
  const trips = useAsyncData(async (id: string, signal) => {
    const { data } = await store.fetchWaybillByOrder({ id, data: LIVE_TRIPS, signal })
    known.value = { ...known.value, [id]: data }
  })
  const waybills = computed(() => known.value?.[order.value?.taskID ?? ''])
  /** The load that the customer chose for each order; he finds it again when he comes back. */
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
      // Each new list of orders asks for them again.
      loading = trips.load(current.taskID)
    },
    { immediate: true },
  )

  async function answered(): Promise<boolean> {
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
    answered,
    show,
    pick,
  }
}

/** The order looked at last, or once it is over the one that has taken its position. */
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
