import { computed, type ShallowRef } from 'vue'
import { useCachedRef } from '@/common/page/useCachedRef'
import { useDailyCachedRef } from '@/common/page/useDailyCachedRef'
import { LoadState } from '@/common/page/loadState'
import { usePlantRefresh } from '@/common/page/usePlantRefresh'
import { useLiveData, type LoadPart } from '@/common/page/useLiveData'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { useCarStore } from '@/store/modules/car'
import { useDriverStore } from '@/store/modules/driver'
import { useOrderStore } from '@/store/modules/order'
import { useWaybillStore } from '@/store/modules/waybill'
import type { CarState } from '@/store/records/car'
import type { Order } from '@/store/records/order'
import type { Waybill } from '@/store/records/waybill'
import { DebugLog } from '@/util/debugLog'
import type { DriverWork } from './driverWork'
import { fetchTripStatistics, type TripStatistics } from '../duty/tripStatistics'
import { fetchQueues } from './queues'

type LiveDriverWork = ReturnType<typeof useLiveData<DriverWork>> & {
  statistics: Readonly<ShallowRef<TripStatistics | undefined>>
  /**
   * Shows the result of a duty action before the data has been reloaded. `newState` is the truck's state, if the action
   * has changed it. In this case, the truck has no waybill any more.
   */
  showDutyChange: (newState?: CarState) => void
  showUnloading: () => void
  /** Loads the order of the trip, for actions that need it while it is still loading or after it has failed to load. */
  loadMissingOrder: () => Promise<void>
}

const BEFORE_UNLOADING: readonly CarState[] = ['scst_delivering', 'scst_waiting']

/** The driver's truck, current trip and queue. */
export function useDriverWork(): LiveDriverWork {
  const cars = useCarStore()
  const drivers = useDriverStore()
  const refreshPlant = usePlantRefresh()

  const statistics = useDailyCachedRef<TripStatistics>('driver statistics')

  async function load(loadPart: LoadPart): Promise<DriverWork> {
    // Request the truck and its waybill first, because browsers limit the number of parallel requests.
    const loadingTruck = runFlow(FlowTable.mixer_drivers.fetchDriverFocuseMixerInfoFuncList)
    refreshPlant()
    fetchTripStatistics('driver').then((loaded) => (statistics.value = loaded), DebugLog.log)
    const { stoppedAt } = await loadingTruck
    if (stoppedAt) throw new Error('the truck of the driver is not known')

    const { getDriverFocuseMixerOID: id, getDriverFocuseMixerIsOnDutyDriver: isOnDuty } = drivers
    const waybill = drivers.getDriverDutyMixerWaybill ?? undefined
    // The list may be older, and the waybill's page first shows the row from the list.
    if (waybill) useWaybillStore().refreshWaybill({ data: waybill })
    const car = id ? (await cars.fetchCarInfo({ id })).data : undefined
    const state = car && isOnDuty ? car.state : 'scst_offduty'
    const trip = { car, isOnDuty: Boolean(car) && isOnDuty, state, waybill }
    // At first, show the truck and its trip without waiting for the order and the queues.
    lastWork.value ??= { ...trip, queues: {} }
    const { order: lastOrder, queues: lastQueues } = lastWork.value
    const [order, queues] = await Promise.all([
      waybill && loadPart(fetchOrder(waybill), lastOrder?.taskID === waybill.taskID ? lastOrder : undefined),
      fetchQueues(state, waybill, loadPart, lastQueues),
    ])
    return { ...trip, order, queues }
  }

  async function fetchOrder({ taskID }: Waybill): Promise<Order> {
    return (await useOrderStore().fetchOrderByOID({ id: taskID })).data
  }

  const lastWork = useCachedRef<DriverWork>('driver')
  const live = useLiveData(load, lastWork)
  /** Shows the truck as unloading as soon as its waybill says so, even if unloading was started on another screen. */
  const shown = computed(() => {
    const work = live.shown.value
    // The store may have a newer copy, if the user has left the home screen while it was reloading.
    const waybills = [work?.waybill, drivers.getDriverDutyMixerWaybill]
    const isUnloading =
      work &&
      BEFORE_UNLOADING.includes(work.state) &&
      waybills.some((one) => one?.state === 'ptds_unloading' && one.taskDetailID === work.waybill?.taskDetailID)
    return isUnloading ? { ...work, state: 'scst_unloading' as const } : work
  })

  function showDutyChange(newState?: CarState): void {
    live.applyChange((work) => {
      const isOnDuty = drivers.getDriverFocuseMixerIsOnDutyDriver
      const state = isOnDuty ? (newState ?? work.state) : 'scst_offduty'
      return { ...work, isOnDuty, state, waybill: newState ? undefined : work.waybill }
    })
  }

  function showUnloading(): void {
    live.applyChange((work) => ({ ...work, waybill: work.waybill && { ...work.waybill, state: 'ptds_unloading' } }))
  }

  async function loadMissingOrder(): Promise<void> {
    if (live.state.value === LoadState.loading) await live.refresh()
    // The refresh that was already running may have failed to load the order before.
    if (!live.shown.value?.order) await live.refresh()
  }

  return { ...live, shown, statistics, showDutyChange, showUnloading, loadMissingOrder }
}
