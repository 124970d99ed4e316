import { getDriverFields } from '../logic/cars'
import type { Car, Waybill } from '../plantTypes'
import type { User } from '../types'
import type { World } from '../world'
import { addPerson, demoUser } from './projects'
import { HOME_PLANT } from './tenants'

const MIXER_TRUCK_COUNT = 40
const capacities = [12, 10, 15, 8, 12]
const surnames = [...'赵钱孙李周吴郑王冯陈蒋沈韩杨朱秦许何吕张孔曹严金魏陶姜谢邹喻']
const givenNames = ['建国', '志明', '国平', '伟', '永强', '海波', '军', '立峰', '水根', '小龙', '文斌']

/** Index of the truck. */
const TRUCK_WITHOUT_GPS = 33
/** States of the trucks that are not available for deliveries, by index. All others are ready at first. */
const UNAVAILABLE_STATES: Readonly<Record<number, Car['state']>> = {
  34: 'scst_suspended',
  35: 'scst_suspended',
  36: 'scst_maintenance',
  37: 'scst_disabled',
  38: 'scst_offduty',
  39: 'scst_offduty',
}

export function seedFleet(world: World): void {
  for (let index = 0; index < MIXER_TRUCK_COUNT; index += 1) {
    const driver = addDriver(world, index)
    const state = UNAVAILABLE_STATES[index] ?? 'scst_in'
    const capacityNominal = capacities[index % capacities.length]
    world.cars.add({
      ...carFields(world, index, 'scsp_mixer'),
      carID: world.cars.newID(),
      code: String(index + 1).padStart(2, '0'),
      state,
      capacityNominal,
      weightEmpty: 11_000 + (capacityNominal ?? 0) * 250,
      driverIDs: driver.id,
      ...(state !== 'scst_offduty' && getDriverFields(driver)),
      ...(index === TRUCK_WITHOUT_GPS && { dateTime: undefined }),
    })
  }
  seedPumps(world)
}

/** Gives the paused trucks a start and an end of their pause, and each demo driver a truck that is on a trip. */
export function seedDuty(world: World): void {
  const paused = world.cars.rows.filter(({ state }) => state === 'scst_suspended')
  // The first truck has not reported back, although its pause ended half an hour ago.
  paused.forEach((car, index) => (car.pause = createPause(world, index === 0 ? -30 : 45)))
  const customer = demoUser(world, 'customer')
  const isForDemoCustomer = ({ contractID }: Waybill): boolean =>
    world.projects.find(contractID)?.constructionManager.some(({ contactID }) => contactID === customer?.id) ?? false
  const trips = (state: Waybill['state']): Waybill[] => world.waybills.rows.filter((waybill) => waybill.state === state)
  takeOver(world, demoUser(world, 'driver'), trips('ptds_delivering').filter(isForDemoCustomer).at(-1))
  takeOver(world, demoUser(world, 'driverAndCustomer'), trips('ptds_unloading')[0])
}

/** Gives a driver the truck of a waybill. The former driver stays assigned to it, too. */
function takeOver(world: World, driver: User | undefined, waybill: Waybill | undefined): void {
  const car = world.cars.find(waybill?.carID)
  if (!car || !driver) throw new Error('no truck is on a trip')
  Object.assign(car, getDriverFields(driver), { driverIDs: `${driver.id},${car.driverIDs}` })
  for (const trip of world.waybills.rows.filter(({ carID }) => carID === car.carID)) {
    Object.assign(trip, { driverID: driver.id, driverName: driver.name, driverMobileNo: driver.mobileNo })
  }
}

/** Seeds pump cars with their crews, and the pipemen without a demo account. */
function seedPumps(world: World): void {
  const demoPumpman = demoUser(world, 'pump')
  for (const [index, name] of ['马全福', '葛志刚', '童学军'].entries()) {
    addPerson(world, name, `1370002${String(index + 1).padStart(4, '0')}`, '接管端', [])
  }
  for (let index = 0; index < 6; index += 1) {
    const crew = [
      ...(index === 0 && demoPumpman ? [demoPumpman] : []),
      addPerson(world, nameOf(index + 57), `1370001${String(index + 1).padStart(4, '0')}`, '泵送端', []),
    ]
    const isFixed = index > 3
    world.cars.add({
      ...carFields(world, MIXER_TRUCK_COUNT + index, isFixed ? 'scsp_fixed_pump' : 'scsp_portable_pump'),
      // These ids are fixed, because the projects refer to them.
      carID: `pump0${index + 1}`,
      code: `${isFixed ? '拖泵' : '泵车'}${index + 1}`,
      state: 'scst_in',
      pumpType: isFixed ? 'scpt_trailer_pump' : 'scpt_auto_pump',
      // The drivers of the unavailable trucks drive the pump cars.
      driverIDs: world.cars.rows[MIXER_TRUCK_COUNT - 1 - index]?.driverIDs ?? '',
      pumpManIDs: crew.map(({ id }) => id).join(','),
      onDutyPumpManID: crew[0]?.id,
      onDutyPumpManName: crew[0]?.name,
    })
  }
}

export function carFields(world: World, index: number, species: Car['species']): Omit<Car, 'carID' | 'code' | 'state'> {
  return {
    tid: HOME_PLANT,
    species,
    plateNumber: `浙A${'DEFGH'[index % 5]}${String((index * 7919 + 1203) % 10_000).padStart(4, '0')}`,
    driverIDs: '',
    driverID: '',
    onDutyDriverOID: '',
    surplusAmount: 0,
    lastTaskDetailID: '',
    createTime: world.clock.day(-400 + index),
    readyTime: world.clock.text(index * 1000),
    // Only trucks with GPS have this time. The simulation updates it.
    dateTime: 0,
  }
}

/** Returns the start and end of a one-hour pause in Unix seconds. If `minutesLeft` is negative, it has ended. */
function createPause(world: World, minutesLeft: number): [number, number] {
  const end = Math.floor(world.clock.now().getTime() / 1000) + minutesLeft * 60
  return [end - 3600, end]
}

function addDriver(world: World, index: number): User {
  return addPerson(world, nameOf(index), `1370000${String(index + 1).padStart(4, '0')}`, '司机端', ['driver-login'])
}

function nameOf(index: number): string {
  return `${surnames[index % surnames.length]}${givenNames[(index * 3) % givenNames.length]}`
}
