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

export interface LineQueue {
  name: string
  trucks: MixerCar[]
}

/** The queues that are relevant to a driver in the truck's current state. */
export interface Queues {
  /** The trucks that already have a waybill and load or wait, by mixing line. */
  lines?: LineQueue[]
  /** The trucks that wait for a waybill. */
  ready?: ReadyTruck[]
  /** The trucks that load or wait at the same mixing line as the driver. */
  sameLine?: MixerCar[]
  /** Number of trucks at the driver's site. */
  atSite?: number
}

const AT_PLANT: WaybillState[] = ['ptds_waiting', 'ptds_producing']
const AT_SITE: WaybillState[] = ['ptds_delaying', 'ptds_unloading']

/** With a limit of 0, the server returns all rows, as with -1. */
const queryByState = (state: WaybillState[], sort: string): ListQuery => ({
  sort,
  skip: 0,
  limit: 0,
  filter: { state },
})

/** Loads the queues for the truck's state. A queue that fails to load keeps its previous value. */
export async function fetchQueues(
  state: CarState,
  waybill: Waybill | undefined,
  loadPart: LoadPart,
  previous: Queues,
): Promise<Queues> {
  if (state === 'scst_in') {
    const loading = fetchWaybillsAndTrucks()
    const [lines, ready] = await Promise.all([
      loadPart(loadLineQueues(loading), previous.lines),
      loadPart(loadReadyQueue(loading), previous.ready),
    ])
    return { lines, ready }
  }
  if (state === 'scst_queuing') {
    const sameLine = fetchWaybillsAndTrucks().then(([waybills, trucks]) => trucksAt(waybill?.mixerID, waybills, trucks))
    return { sameLine: await loadPart(sameLine, previous.sameLine) }
  }
  return state === 'scst_waiting' ? { atSite: await loadPart(countAtSite(waybill), previous.atSite) } : {}
}

async function loadLineQueues(loading: Promise<WaybillsAndTrucks>): Promise<LineQueue[]> {
  const lines = useRmcplantsStore()
  const [[waybills, trucks]] = await Promise.all([loading, lines.fetchRmcplants()])
  return lines.getAllRmcplants.map(({ mixerID, name }) => ({ name, trucks: trucksAt(mixerID, waybills, trucks) }))
}

async function loadReadyQueue(loading: Promise<WaybillsAndTrucks>): Promise<ReadyTruck[]> {
  const [[waybills, trucks], queue] = await Promise.all([loading, useCarStore().fetchMixingTruckQueue()])
  return readyTrucks(queue.data, waybills, trucks)
}

async function countAtSite(waybill: Waybill | undefined): Promise<number> {
  const { data } = await useWaybillStore().fetchWaybillForSite({ data: queryByState(AT_SITE, 'createTime') })
  return data.filter(
    ({ contractID, constructionSite }) =>
      contractID === waybill?.contractID && constructionSite === waybill.constructionSite,
  ).length
}

type WaybillsAndTrucks = [Waybill[], MixerCar[]]

async function fetchWaybillsAndTrucks(): Promise<WaybillsAndTrucks> {
  const [waybills, trucks] = await Promise.all([
    useWaybillStore().fetchWaybillForStandBy({ data: queryByState(AT_PLANT, 'createTime,state') }),
    useCarStore().readMixerCars({ data: { limit: -1 } }),
  ])
  return [waybills.data, trucks.data]
}

/** The trucks that load or wait at a mixing line, in the order of their waybills. */
export function trucksAt(
  lineID: string | undefined,
  waybills: readonly Waybill[],
  trucks: readonly MixerCar[],
): MixerCar[] {
  const atLine = waybills.filter(({ state, mixerID }) => AT_PLANT.includes(state) && mixerID === lineID)
  return atLine.flatMap(({ carID }) => trucks.find((truck) => truck.carID === carID) ?? [])
}

/** Returns the trucks in the queue, except those that already have a waybill. */
export function readyTrucks(
  queue: readonly MixerQueueEntry[],
  waybills: readonly Waybill[],
  trucks: readonly MixerCar[],
): ReadyTruck[] {
  const assigned = new Set(waybills.map(({ carID }) => carID))
  return queue.flatMap(({ carID, createTime }) => {
    const truck = trucks.find((candidate) => candidate.carID === carID)
    return truck && !assigned.has(carID) ? { ...truck, standbyTime: createTime } : []
  })
}
