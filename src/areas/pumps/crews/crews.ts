import { addSavedOptions, type Option } from '@/common/form/options'
import { findPeopleByName, type Person } from '@/common/form/people'
import { pumpCount } from '@/common/orders/orderFields'
import { hasCrew } from '@/common/waybills/unloadingChoices'
import { OrderTables } from '@/config/vocabulary/orders'
import type { OrderPumpType } from '@/config/vocabulary/pumpTasks'
import type { OrderPumpBody } from '@/store/modules/pump'
import type { UserRecord } from '@/store/records/user'
import type { PumpCar } from '@/store/records/car'
import type { Order, OrderPumpDetail } from '@/store/records/order'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { lastOf } from '@/util/values'
import { formatMeasure } from '../tasks/siteTaskFields'

/** The selected car and crew of one pump of an order, as IDs. */
export interface CrewChoice {
  id: string
  row: OrderPumpDetail
  /** The saved pump car, unless it has been disabled since. */
  savedCar: PumpCar | undefined
  carID: string
  pumpmanIDs: string[]
  driverID: string
  /** Changes by others to fields that this user has edited. */
  conflictingValues?: Partial<Pick<CrewChoice, 'carID' | 'pumpmanIDs' | 'driverID'>>
}

/** All cars and people that can be assigned to the pumps of an order. */
interface Fleet {
  cars: readonly PumpCar[]
  pumpmen: readonly UserRecord[]
  drivers: readonly UserRecord[]
}

export function savedChoice(row: OrderPumpDetail, { cars, pumpmen, drivers }: Fleet): CrewChoice {
  const savedCar = cars.find(({ code }) => code && code === row.pumpCar?.code)
  return {
    id: row.taskPumpDetailID ?? row.sid,
    row,
    savedCar,
    carID: savedCar?.carID ?? '',
    pumpmanIDs: savedPumpmen(row).flatMap((person) => idOf(person, pumpmen) ?? []),
    driverID: idOf(row.driverUser, drivers) ?? '',
  }
}

/** Returns the ID of a person. Finds them by name if the order has no ID for them. */
function idOf({ sid, name }: Person = {}, staff: readonly UserRecord[]): string | undefined {
  return sid || lastOf(findPeopleByName(staff, name))?.id
}

export function savedPumpmen({ prdPumpTask }: OrderPumpDetail): Person[] {
  return (prdPumpTask?.prdPumpTaskPumpman ?? []).flatMap(({ pumpmanUser }) => pumpmanUser ?? [])
}

/**
 * Returns the pumps that an order may use. Scope 0 allows all pumps, and 1 only those in the contract. Any other value,
 * even the string "1", allows those in the contract, or all pumps if it has none.
 */
export function pumpsInScope(
  pumps: readonly PumpCar[],
  contractPumps: readonly { pumpID: string }[],
  scope: unknown,
): readonly PumpCar[] {
  if (scope === 0 || (scope !== 1 && !contractPumps.length)) return pumps
  return contractPumps.flatMap(({ pumpID }) => pumps.find(({ carID }) => carID === pumpID) ?? [])
}

/**
 * Returns the pump cars that can be selected for a row: those of its type, and the saved one. Cars of the plant that
 * another row has selected are disabled.
 */
export function carOptions(
  pumps: readonly PumpCar[],
  choice: CrewChoice,
  all: readonly CrewChoice[],
): Option<string>[] {
  const { row, savedCar } = choice
  const taken = takenCars(choice, all)
  const options = pumps
    .filter((car) => pumpTypeOf(car) === row.type)
    .map(({ carID, code }) => ({ value: carID, name: code, disabled: taken.includes(carID) }))
  return addSavedOptions(options, savedCar ? [{ value: savedCar.carID, name: savedCar.code }] : [])
}

function takenCars(choice: CrewChoice, all: readonly CrewChoice[]): string[] {
  return hasCrew(choice.row) ? all.filter((other) => other !== choice).map(({ carID }) => carID) : []
}

/** Returns whether another row has the newly selected car, because another user has just assigned it there. */
export function isCarTaken(choice: CrewChoice, all: readonly CrewChoice[]): boolean {
  const { carID, savedCar } = choice
  return carID !== '' && carID !== savedCar?.carID && takenCars(choice, all).includes(carID)
}

function pumpTypeOf({ pumpType, type }: PumpCar): OrderPumpType {
  const isTruck = pumpType === 'scpt_auto_pump'
  if (type === 'scty_outside') return isTruck ? 'ptpt_selfcar' : 'ptpt_selfprepare'
  return isTruck ? 'ptpt_car' : 'ptpt_fixed'
}

/** Returns the people in a pump car's comma-separated list of IDs. */
export function findBoundPeople(ids: string | undefined, staff: readonly UserRecord[]): UserRecord[] {
  const bound = ids?.split(',') ?? []
  return staff.filter(({ id }) => bound.includes(id))
}

/**
 * Returns the usual crew of a car: all pumpmen who are bound to it, and the first of its drivers. They are preselected
 * when the user selects the car.
 */
export function crewOf(
  car: PumpCar | undefined,
  pumpmen: readonly UserRecord[],
  drivers: readonly UserRecord[],
): Pick<CrewChoice, 'pumpmanIDs' | 'driverID'> {
  const [firstDriverID] = car?.driverIDs?.split(',') ?? []
  return {
    pumpmanIDs: findBoundPeople(car?.pumpManIDs, pumpmen).map(({ id }) => id),
    driverID: drivers.find(({ id }) => id === firstDriverID)?.id ?? '',
  }
}

export function pumpBody({ id, row, carID, pumpmanIDs, driverID }: CrewChoice): OrderPumpBody {
  return {
    taskPumpDetailSid: id,
    pumpType: row.type,
    pumpCarSid: carID,
    pumpmanSids: hasCrew(row) ? pumpmanIDs : [],
    pumpDriverSid: hasCrew(row) ? driverID : '',
  }
}

/** Returns the fields of the order summary above the crews. */
export function crewOrderFields(order: Order) {
  const { taskNo, projectName, constructionSite, arrangeTime, state, scheduledCa } = order
  return {
    taskNo,
    projectName,
    constructionSite,
    arrangeTime: IsoDateUtil.time2LocalTime(arrangeTime),
    stateCN: OrderTables.order_status[state],
    truckMountedPumpCount: pumpCount(order, 'ptpt_car'),
    fixedPumpCount: pumpCount(order, 'ptpt_fixed'),
    pumpHeight: formatMeasure(order.pumpHeight, '米'),
    pumpLength: formatMeasure(order.pumpLength, '米'),
    pumpArm: formatMeasure(order.pumpArm, '米'),
    pumpElbowCount: formatMeasure(order.pumpElbowCount, '个'),
    scheduledCa: scheduledCa ? `${scheduledCa}方` : '',
  }
}
