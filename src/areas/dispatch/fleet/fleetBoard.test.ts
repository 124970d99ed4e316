import { expect, it } from 'vitest'
import type { Rmcplant } from '@/store/records/plant'
import type { CarState, MixerCar } from '@/store/records/car'
import type { Waybill } from '@/store/records/waybill'
import { fleetBoard } from './fleetBoard'
import { fleetLegends } from './legends'
import { funcRmcplantColor } from './mixingLineColor'

const car = (carID: string, state: CarState) => ({ carID, code: carID, state }) as MixerCar
const waybill = (taskDetailID: string, carID: string, mixerID: string, state: Waybill['state']) =>
  ({ taskDetailID, carID, mixerID, state }) as Waybill
const mixingLine = (mixerID: string, state: string) => ({ mixerID, code: mixerID, state }) as Rmcplant

const records = {
  mixingLines: [mixingLine('1', 'sms_mixing'), mixingLine('2', 'sms_mixing'), mixingLine('3', 'sms_pause')],
  cars: [
    car('waits', 'scst_queuing'),
    car('loads', 'scst_loading'),
    car('second', 'scst_queuing'),
    car('ready', 'scst_in'),
    car('drives', 'scst_delivering'),
    car('lost', 'scst_unloading'),
    car('gone', 'scst_disabled'),
  ],
  atPlant: [
    waybill('A', 'waits', '1', 'ptds_waiting'),
    waybill('B', 'loads', '1', 'ptds_producing'),
    waybill('C', 'second', '2', 'ptds_waiting'),
    waybill('D', 'stranger', '2', 'ptds_waiting'),
  ],
  queue: [{ carID: 'stranger' }, { carID: 'waits' }, { carID: 'ready' }],
  onRoad: [
    { ...waybill('E', 'drives', '1', 'ptds_delivering'), taskDetailCompute: { carLocation: '{"dateTime":7}' } },
    { ...waybill('F', 'lost', '1', 'ptds_unloading'), taskDetailCompute: { carLocation: '{"dateTime' } },
  ],
}

it('groups trucks by the mixing line that loads them, and all others by their state', () => {
  const { mixingLines, sections } = fleetBoard(records)
  expect(mixingLines.map(({ color, trucks }) => [color, trucks.map((truck) => truck.lastTaskDetailID)])).toEqual([
    ['#40d976', ['A', 'B']],
    ['#1890ff', ['C']],
    ['#ff9300', []],
  ])
  const listedTrucks = sections.map(({ title, trucks = [] }) => [title, ...trucks.map(({ carID }) => carID)])
  expect(listedTrucks.filter(({ length }) => length > 1)).toEqual([
    ['就绪', 'ready'],
    ['工作', 'drives', 'lost'],
  ])
})

it('shows no mixing lines while the waybills at the plant are unknown, because busy lines would look free', () => {
  const { mixingLines, sections } = fleetBoard({ ...records, atPlant: undefined })
  expect(mixingLines).toEqual([])
  expect(sections[0]?.trucks?.map(({ carID }) => carID)).toEqual(['waits', 'ready'])
})

it('adds the positions of working trucks, unless they are invalid', () => {
  const [, working] = fleetBoard(records).sections
  expect(working?.trucks?.map(({ vehicleLocation }) => vehicleLocation)).toEqual([{ dateTime: 7 }, undefined])
})

it.each([
  ['sms_pause', '暂停中'],
  ['sms_maintaining', '维护中'],
])('the legend and the board have the same color for a mixing line in the state %s', (state, meaning) => {
  expect(fleetLegends['搅拌楼颜色说明:']).toContainEqual([funcRmcplantColor(state, false, false), meaning])
})
