import type { LoadPart } from '@/common/page/useLiveData'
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

/** The queues that are relevant to a driver in the truck's current state. */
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

/** Loads the queues for the truck's state. A queue that fails to load keeps its old value. */
export async function fetchQueues(
  state: CarState,
  waybill: Waybill | undefined,
  part: LoadPart,
  old: Queues,
): Promise<Queues> {
  if (state === 'scst_in') {
    const loads = fetchLoads()
    const [plants, ready] = await Promise.all([
      part(plantQueues(loads), old.plants),
      part(readyQueue(loads), old.ready),
    ])
    return { plants, ready }
  }
  if (state === 'scst_queuing') {
    const beside = fetchLoads().then(([loads, trucks]) => trucksAt(waybill?.mixerID, loads, trucks))
    return { beside: await part(beside, old.beside) }
  }
  return state === 'scst_waiting' ? { atSite: await part(countAtSite(waybill), old.atSite) } : {}
}

async function plantQueues(loading: Promise<Loads>): Promise<PlantQueue[]> {
  const plants = useRmcplantsStore()
  const [[loads, trucks]] = await Promise.all([loading, plants.fetchRmcplants()])
  return plants.getAllRmcplants.map(({ mixerID, name }) => ({ name, trucks: trucksAt(mixerID, loads, trucks) }))
}

async function readyQueue(loading: Promise<Loads>): Promise<ReadyTruck[]> {
  const [[loads, trucks], queue] = await Promise.all([loading, useCarStore().fetchMixingTruckQueue()])
  return readyTrucks(queue.data, loads, trucks)
}

async function countAtSite(waybill: Waybill | undefined): Promise<number> {
  const { data } = await useWaybillStore().fetchWaybillForSite({ data: all(AT_SITE, 'createTime') })
  return data.filter(({ constructionSite }) => constructionSite === waybill?.constructionSite).length
}

type Loads = [Waybill[], MixerCar[]]

async function fetchLoads(): Promise<Loads> {
  const [loads, trucks] = await Promise.all([
    useWaybillStore().fetchWaybillForStandBy({ data: all(AT_PLANT, 'createTime,state') }),
    useCarStore().readMixerCars({ data: { limit: -1 } }),
  ])
  return [loads.data, trucks.data]
}

/** The trucks that load or wait at a mixing line, in the order of their waybills. */
export function trucksAt(
  plant: string | undefined,
  loads: readonly Waybill[],
  trucks: readonly MixerCar[],
): MixerCar[] {
  const here = loads.filter(({ state, mixerID }) => AT_PLANT.includes(state) && mixerID === plant)
  return here.flatMap(({ carID }) => trucks.find((truck) => truck.carID === carID) ?? [])
}

/** Leaves out trucks that already have a waybill, even if the queue still lists them. */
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
