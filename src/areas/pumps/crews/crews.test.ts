import { expect, it } from 'vitest'
import type { PumpCar } from '@/store/records/car'
import type { OrderPumpDetail } from '@/store/records/order'
import { carOptions, crewOf, pumpBody, pumpsInScope, savedChoice } from './crews'

const car = (code: string, fields: Partial<PumpCar> = {}): PumpCar => ({
  carID: `id ${code}`,
  code,
  plateNumber: code,
  state: 'scst_in',
  pumpType: 'scpt_trailer_pump',
  ...fields,
})
const trailers = [car('A'), car('B')]
const truck = car('T', { pumpType: 'scpt_auto_pump', pumpManIDs: 'p2,p1', driverIDs: 'd2,d1' })
const customerCar = car('C', { type: 'scty_outside' })
const cars = [...trailers, truck, customerCar]
const people = (...ids: string[]) => ids.map((id) => ({ id, name: `name of ${id}` }))
const fleet = { cars, pumpmen: people('p1', 'p2', 'p3'), drivers: people('d1', 'd2') }

const row = (type: OrderPumpDetail['type'], code = ''): OrderPumpDetail => ({
  sid: `row ${code}`,
  type,
  pumpCar: { sid: code && `id ${code}`, code },
  driverUser: { sid: 'gone', name: '老赵' },
  prdPumpTask: { sid: 't', prdPumpTaskPumpman: [{ pumpmanUser: { sid: 'left', name: '老钱' } }] },
})

it.each<[scope: unknown, contract: string[], offered: string]>([
  [0, ['B'], 'ABTC'],
  [1, ['T', 'unknown', 'A'], 'TA'],
  [1, [], ''],
  [2, ['B'], 'B'],
  [2, [], 'ABTC'],
  ['1', [], 'ABTC'],
])('scope %j with the contract pumps %j offers "%s"', (scope, contract, offered) => {
  const contractPumps = contract.map((code) => ({ pumpID: `id ${code}` }))
  expect(
    pumpsInScope(cars, contractPumps, scope)
      .map(({ code }) => code)
      .join(''),
  ).toBe(offered)
})

it('offers each pump of the plant for one row only, and pumps of a customer for several rows', () => {
  const choices = [row('ptpt_fixed', 'A'), row('ptpt_fixed'), row('ptpt_selfprepare', 'C'), row('ptpt_selfprepare')]
  const all = choices.map((one) => savedChoice(one, fleet))
  const offered = all.map((choice) =>
    carOptions(cars, choice, all).map(({ name, disabled }) => (disabled ? `(${name})` : name)),
  )
  expect(offered).toEqual([['A', 'B'], ['(A)', 'B'], ['C'], ['C']])
})

it('keeps the saved car and crew until the user changes them, even if they are no longer offered', () => {
  const choice = savedChoice(row('ptpt_car', 'T'), fleet)
  expect(carOptions([], choice, [choice]).map(({ name }) => name)).toEqual(['T'])
  expect(pumpBody(choice)).toEqual({
    taskPumpDetailSid: 'row T',
    pumpType: 'ptpt_car',
    pumpCarSid: 'id T',
    pumpmanSids: ['left'],
    pumpDriverSid: 'gone',
  })
  // Pumps that the customer provides have no crew.
  expect(pumpBody({ ...choice, row: row('ptpt_selfcar') })).toMatchObject({ pumpmanSids: [], pumpDriverSid: '' })
})

it('finds saved people by name if the order has no IDs, and drops a car that is no longer in use', () => {
  const namedRow = {
    ...row('ptpt_car', 'sold'),
    driverUser: { name: 'name of d2' },
    prdPumpTask: { sid: 't', prdPumpTaskPumpman: [{ pumpmanUser: { name: 'name of p3' } }] },
  }
  const choice = savedChoice(namedRow, fleet)
  expect(carOptions(cars, choice, [choice]).map(({ name }) => name)).toEqual(['T'])
  expect(pumpBody(choice)).toMatchObject({ pumpCarSid: '', pumpmanSids: ['p3'], pumpDriverSid: 'd2' })

  // An empty code or name matches nothing, not even a car or a driver without one.
  const namelessFleet = { cars: [car('')], pumpmen: [], drivers: [{ id: 'd3', name: '' }] }
  const namelessRow = { ...row('ptpt_car'), driverUser: { name: '' } }
  expect(savedChoice(namelessRow, namelessFleet)).toMatchObject({ carID: '', driverID: '' })
})

it('preselects the usual crew of a car, or nobody if it has none', () => {
  expect(crewOf(truck, fleet.pumpmen, fleet.drivers)).toEqual({
    pumpmanIDs: ['p1', 'p2'],
    driverID: 'd2',
  })
  expect(crewOf(trailers[0], people('p1'), people('d1'))).toEqual({ pumpmanIDs: [], driverID: '' })
})
