import { expect, test } from 'vitest'
import type { Waybill } from './world/plantTypes'
import { analysisOf, sievesOf } from './world/logic/samples'
import { demoUser } from './world/seed/projects'
import { standards } from './world/seed/samples'
import { createWorld, type World } from './world/world'

const HOUR = 3_600_000
const NOW = '2024-05-20T14:30:00+08:00'

const TRUCK_STATES: Partial<Record<Waybill['state'], string>> = {
  ptds_waiting: 'scst_queuing',
  ptds_producing: 'scst_loading',
  ptds_delivering: 'scst_delivering',
  ptds_delaying: 'scst_waiting',
  ptds_unloading: 'scst_unloading',
  ptds_returning: 'scst_returning',
}

/** Finds contradictions between trucks, drivers, waybills, orders and projects. */
function findContradictions(world: World): string[] {
  const now = world.clock.now().getTime()
  const errors: string[] = []
  const check = (isTrue: boolean, text: string): void => void (isTrue || errors.push(text))
  const busy = new Set<string>()
  for (const waybill of world.waybills.rows) {
    const { taskDetailID: id, state, carID, createTime, endProductionTime, startUnloadTime, backTime } = waybill
    const order = world.orders.find(waybill.taskID)
    check(order?.contractID === waybill.contractID, `${id}: other project than its order`)
    const times = [createTime, endProductionTime, startUnloadTime, backTime].flatMap((time) => time ?? [])
    check([...times].sort().join() === times.join(), `${id}: times out of order`)
    check(Date.parse(times.at(-1) ?? '') <= now, `${id}: in the future`)
    const truckState = TRUCK_STATES[state]
    if (!truckState) continue
    const car = world.cars.find(carID)
    check(!busy.has(carID), `${carID}: two waybills at once`)
    check(car?.state === truckState && car.lastTaskDetailID === id, `${id}: its truck is elsewhere`)
    check(car?.driverID === waybill.driverID, `${id}: another driver than its truck`)
    check(order?.state === 'pts_opening', `${id}: on the way for an order that is ${order?.state}`)
    busy.add(carID)
  }
  for (const car of world.cars.rows) {
    const isAtWork = Object.values(TRUCK_STATES).includes(car.state)
    check(isAtWork === busy.has(car.carID), `${car.carID}: ${car.state}`)
  }
  const pumpsAtWork = world.orders.rows.flatMap(({ state, pumps = [] }) => (state === 'pts_opening' ? pumps : []))
  const pumpIDs = pumpsAtWork.map(({ pumpID }) => pumpID)
  check(new Set(pumpIDs).size === pumpIDs.length, `pumps at several sites: ${pumpIDs.join()}`)
  for (const order of world.orders.rows) {
    const sent = world.waybills.rows.filter(
      ({ taskID, state }) => taskID === order.taskID && state !== 'ptds_cancelled',
    )
    const signed = sent.reduce((sum, { signVolume }) => sum + signVolume, 0)
    check(order.mixerSent === sent.length && order.signVolume === signed, `${order.taskID}: wrong totals`)
    if (order.state === 'pts_completed') check(order.deliverCa === order.scheduledCa, `${order.taskID}: not all sent`)
  }
  for (const { taskMsgID, createTime } of world.messages.rows) {
    check(Date.parse(createTime) <= now, `${taskMsgID}: in the future`)
  }
  return errors
}

test('all records are consistent at the start and after another day', () => {
  const world = createWorld({ now: NOW })
  expect(findContradictions(world)).toEqual([])
  expect(findContradictions(createWorld({ now: '2024-05-20T00:30:00+08:00' }))).toEqual([])
  // There are orders in all eight states.
  const states = new Set(world.orders.rows.map(({ state }) => state))
  expect(states.size).toBe(8)
  const { length } = world.waybills.rows

  world.clock.advance(24 * HOUR)
  expect(findContradictions(world)).toEqual([])
  expect(world.waybills.rows.length).toBeGreaterThan(length + 100)
})

test('a new world has the same records at any time, and keeps them when the clock is set back', () => {
  const shape = (world: World) =>
    world.waybills.rows.map(({ state, carID, totalVolume }) => [state, carID, totalVolume])
  const world = createWorld({ now: NOW })
  expect(shape(createWorld({ now: '2024-01-01T03:07:41+08:00' }))).toEqual(shape(world))
  world.clock.set('2024-05-20T14:00:00+08:00')
  expect(shape(world)).toEqual(shape(createWorld({ now: NOW })))
})

test('the stones of each sample meet the standard of their type', () => {
  const samples = createWorld({ now: NOW }).samples.rows.filter(({ records }) => records.length)
  expect(new Set(samples.map(({ data }) => data?.stoneType)).size).toBe(standards.length)
  for (const sample of samples) {
    const { standardScreen = [] } = standards.find(({ screenName }) => screenName === sample.data?.stoneType) ?? {}
    const shares = sievesOf(analysisOf(sample)).map(({ rateStr }) => parseFloat(rateStr))
    standardScreen.forEach(({ maxVal = 0, minVal = 0 }, index) => {
      expect(shares[index], `${sample.batchId} above ${standardScreen[index]?.pore}`).toBeGreaterThanOrEqual(minVal)
      expect(shares[index]).toBeLessThanOrEqual(maxVal)
    })
    // The sieve of the standard's largest size may retain a few stones. Larger sieves retain none.
    // Each share includes all larger sieves, so the smallest one is the share of the largest stones.
    const oversizedShare = Math.min(...shares.filter((share) => share > 0))
    expect(parseFloat(String(sample.data?.superParticleSize))).toBe(oversizedShare)
  }
})

test('a truck delivers its load and returns as time passes', () => {
  const world = createWorld({ now: NOW })
  const driver = demoUser(world, 'driver')
  const waybill = world.waybills.rows.find(
    ({ driverID, state }) => driverID === driver?.id && state === 'ptds_delivering',
  )
  const car = world.cars.find(waybill?.carID)
  const order = world.orders.find(waybill?.taskID)
  if (!waybill || !car || !order) throw new Error('the driver has no load')
  const signedBefore = order.signVolume

  const states: unknown[] = [waybill.state]
  let { distanceLeft = 0 } = waybill.taskDetailCompute
  let lastPosition = [car.lon, car.lat].join()
  for (let minute = 0; waybill.state !== 'ptds_completed' && minute < 600; minute += 2) {
    world.clock.advance(120_000)
    if (waybill.state === 'ptds_delivering') {
      expect(waybill.taskDetailCompute.distanceLeft).toBeLessThan(distanceLeft)
      expect([car.lon, car.lat].join()).not.toBe(lastPosition)
      distanceLeft = waybill.taskDetailCompute.distanceLeft ?? 0
      lastPosition = [car.lon, car.lat].join()
    }
    if (states.at(-1) !== waybill.state) states.push(waybill.state)
  }
  expect(states).toEqual(['ptds_delivering', 'ptds_delaying', 'ptds_unloading', 'ptds_returning', 'ptds_completed'])
  expect(waybill.signVolume).toBeGreaterThan(0)
  expect(order.signVolume).toBeGreaterThanOrEqual(signedBefore + waybill.signVolume)
  expect([car.state, car.vec1]).toEqual(['scst_in', 0])
})
