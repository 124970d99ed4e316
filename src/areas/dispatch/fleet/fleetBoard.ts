import { carLocationOf, type CarLocation } from '@/common/trucks/carLocation'
import { funcRmcplantColor } from './mixingLineColor'
import type { Rmcplant } from '@/store/records/plant'
import type { CarState, MixerCar, MixerQueueEntry } from '@/store/records/car'
import type { Waybill } from '@/store/records/waybill'

/** The optional records are undefined until they have loaded. */
export interface FleetRecords {
  mixingLines?: Rmcplant[]
  cars: MixerCar[]
  /** Waybills of trucks that wait or load at the plant, sorted by mixing line and time. */
  atPlant?: Waybill[]
  /** Trucks that wait at the plant, in the order in which they get work. */
  queue?: MixerQueueEntry[]
  /** Waybills of trucks between the plant and the sites, or at a site. */
  onRoad: Waybill[]
}

export interface BoardTruck extends MixerCar {
  vehicleLocation?: CarLocation
}

interface MixingLineQueue extends Pick<Rmcplant, 'mixerID' | 'code'> {
  color: string
  trucks: BoardTruck[]
}

interface FleetSection {
  title: string
  /** Undefined if they are unknown. */
  trucks?: BoardTruck[]
}

interface FleetBoard {
  mixingLines: MixingLineQueue[]
  sections: FleetSection[]
}

const SECTION_STATES: Readonly<Record<string, readonly CarState[]>> = {
  工作: ['scst_delivering', 'scst_waiting', 'scst_unloading'],
  返程: ['scst_returning'],
  暂停: ['scst_suspended'],
  休班: ['scst_offduty'],
  维修: ['scst_maintenance'],
}

/** Groups trucks by the mixing line that loads them. The others are in the queue ("就绪") or grouped by their state. */
export function fleetBoard({ mixingLines = [], cars, atPlant, queue, onRoad }: FleetRecords): FleetBoard {
  const positions = new Map(onRoad.map((waybill) => [waybill.carID, carLocationOf(waybill)]))
  const trucks = new Map<string, BoardTruck>(
    cars.map((car) => [car.carID, { ...car, vehicleLocation: positions.get(car.carID) }]),
  )
  const atPlantIDs = new Set(atPlant?.map(({ carID }) => carID))
  const ready = queue?.filter(({ carID }) => !atPlantIDs.has(carID)).flatMap(({ carID }) => trucks.get(carID) ?? [])
  const inStates = (states: readonly CarState[]) => [...trucks.values()].filter(({ state }) => states.includes(state))
  return {
    mixingLines: atPlant ? mixingLines.map((mixingLine) => mixingLineQueue(mixingLine, atPlant, trucks)) : [],
    sections: [
      { title: '就绪', trucks: ready },
      ...Object.entries(SECTION_STATES).map(([title, states]) => ({ title, trucks: inStates(states) })),
    ],
  }
}

function mixingLineQueue(
  { mixerID, code, state }: Rmcplant,
  atPlant: readonly Waybill[],
  trucks: ReadonlyMap<string, BoardTruck>,
): MixingLineQueue {
  const waybills = atPlant.filter((waybill) => waybill.mixerID === mixerID)
  const hasWaybill = (state: Waybill['state']) => waybills.some((waybill) => waybill.state === state)
  return {
    mixerID,
    code,
    color: funcRmcplantColor(state, hasWaybill('ptds_waiting'), hasWaybill('ptds_producing')),
    trucks: waybills.flatMap(({ carID, taskDetailID }) => {
      const truck = trucks.get(carID)
      return truck ? { ...truck, lastTaskDetailID: taskDetailID } : []
    }),
  }
}
