import type { CarState } from '@/config/vocabulary/cars'
import { useCarStore } from '@/store/modules/car'
import { useRmcplantsStore } from '@/store/modules/rmcplants'
import { useWaybillStore } from '@/store/modules/waybill'
import type { MixerCar, MixerQueueEntry } from '@/store/records/car'
import type { Waybill, WaybillState } from '@/store/records/waybill'
import type { ListQuery } from '@/store/types'

export interface ReadyTruck extends MixerCar {
  /** When the truck began to wait. */
  standbyTime?: string
}

export interface PlantQueue {
  name: string
  trucks: MixerCar[]
}

/** Where the other trucks are, as far as it matters to a driver in his truck's state. */
export interface Queues {
  /** The trucks that load or wait at each mixing line. */
  plants?: PlantQueue[]
  /** The trucks that wait for a load. */
  ready?: ReadyTruck[]
  /** The trucks that load or wait at the same mixing line as the driver. */
  beside?: MixerCar[]
  /** Number of trucks at the driver's site. */
  atSite?: number
}

const AT_PLANT: WaybillState[] = ['ptds_waiting', 'ptds_producing']
const AT_SITE: WaybillState[] = ['ptds_delaying', 'ptds_unloading']

const all = (state: WaybillState[], sort: string): ListQuery => ({ sort, skip: 0, limit: 0, filter: { state } })

export async function fetchQueues(state: CarState, waybill?: Waybill): Promise<Queues> {
  if (state === 'scst_in') return fetchPlantQueues()
  if (state === 'scst_queuing') {
    const [loads, trucks] = await fetchLoads()
    return { beside: trucksAt(waybill?.mixerID, loads, trucks) }
  }
  if (state !== 'scst_waiting') return {}
  const { data } = await useWaybillStore().fetchWaybillForSite({ data: all(AT_SITE, 'createTime') })
  return { atSite: data.filter(({ constructionSite }) => constructionSite === waybill?.constructionSite).length }
}

async function fetchPlantQueues(): Promise<Queues> {
  const plants = useRmcplantsStore()
  const [[loads, trucks], queue] = await Promise.all([
    fetchLoads(),
    useCarStore().fetchMixingTruckQueue(),
    plants.fetchRmcplants(),
  ])
  return {
    plants: plants.getAllRmcplants.map(({ mixerID, name }) => ({ name, trucks: trucksAt(mixerID, loads, trucks) })),
    ready: readyTrucks(queue.data, loads, trucks),
  }
}

async function fetchLoads(): Promise<[Waybill[], MixerCar[]]> {
  const [loads, trucks] = await Promise.all([
    useWaybillStore().fetchWaybillForStandBy({ data: all(AT_PLANT, 'createTime,state') }),
    useCarStore().readMixerCars({ data: { limit: -1 } }),
  ])
  return [loads.data, trucks.data]
}

/** The trucks that load or wait at a mixing line, in the order of their loads. */
export function trucksAt(
  plant: string | undefined,
  loads: readonly Waybill[],
  trucks: readonly MixerCar[],
): MixerCar[] {
  const here = loads.filter(({ state, mixerID }) => AT_PLANT.includes(state) && mixerID === plant)
  return here.flatMap(({ carID }) => trucks.find((truck) => truck.carID === carID) ?? [])
}

/** Leaves out trucks that have a load already, even if the queue still names them. */
export function readyTrucks(
  queue: readonly MixerQueueEntry[],
  loads: readonly Waybill[],
  trucks: readonly MixerCar[],
): ReadyTruck[] {
  const loading = new Set(loads.map(({ carID }) => carID))
  return queue.flatMap(({ carID, createTime }) => {
    const truck = trucks.find((one) => one.carID === carID)
    return truck && !loading.has(carID) ? { ...truck, standbyTime: createTime } : []
  })
}
