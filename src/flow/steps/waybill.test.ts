import { expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { enter, sendTruck } from '@devserver/world/moves/waybills'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import { useProjectStore } from '@/store/modules/project'
import { useWaybillStore } from '@/store/modules/waybill'
import type { WaybillInfo } from '@/store/records/waybill'
import { signInAs, useShell } from '@/testing/shell'
import { registerEvents, startFuncList } from '../engine'
import { FlowTable } from '../flowTable'
import { StepRegistry } from '../stepRegistry'
import { funcCarColor } from './car'
import { funcGetTimeByState, funcWaybillColor, getWaybillStateDispName } from './waybill'

const server = useLocalServer()
useShell()

const NOW = 1_600_000_000
const seconds = (ago: number) => ({ dateTime: NOW - ago })

it('paints trucks and their waybills by what needs attention, then by their state', () => {
  vi.useFakeTimers({ now: NOW * 1000 })
  try {
    expect([
      funcWaybillColor(0.5, 'ptds_completed', undefined, undefined),
      funcWaybillColor(0, 'ptds_delivering', undefined, seconds(600)),
      funcWaybillColor(0, 'ptds_delivering', undefined, seconds(601)),
      funcWaybillColor(undefined, 'ptds_returning', undefined, seconds(0)),
      funcWaybillColor(undefined, 'ptds_returning', undefined, undefined),
      funcWaybillColor(0, 'ptds_waiting', undefined, undefined),
      funcWaybillColor(0, 'ptds_completed', undefined, undefined),
    ]).toEqual(['#ff3300', '#595959', '#ff9300', '#8c8c8c', '#ff9300', '#1890ff', '#8c8c8c'])
    expect([
      funcCarColor(0, 'scst_suspended', undefined, undefined),
      funcCarColor(0, 'scst_suspended', [NOW - 60, NOW + 1], undefined),
      funcCarColor(0, 'scst_suspended', [NOW - 60, NOW - 1], seconds(0)),
      funcCarColor(0, 'scst_in', undefined, undefined),
    ]).toEqual(['#ff9300', '#8c8c8c', '#ff9300', '#8c8c8c'])
  } finally {
    vi.useRealTimers()
  }
})

const times = {
  createTime: '2020-05-01T08:00:00+08:00',
  endProductionTime: '2020-05-01T09:00:00+08:00',
  backTime: '2020-05-01T11:00:00+08:00',
}

it.each<[Partial<WaybillInfo>, [string, unknown]]>([
  [{ state: 'ptds_waiting' }, ['2020-05-01 08:00', null]],
  [{ state: 'ptds_delivering', taskDetailCompute: { estimatedArrivalTime: 25 } }, ['2020-05-01 09:00', 25]],
  [{ state: 'ptds_delivering', taskDetailCompute: { estimatedArrivalTime: '12' } }, ['2020-05-01 09:00', '12']],
  [
    { state: 'ptds_delivering', taskDetailCompute: { estimatedArrivalTime: '2020-05-01T01:30:00Z' } },
    ['2020-05-01 09:00', '2020-05-01 09:30'],
  ],
  [{ state: 'ptds_delivering' }, ['2020-05-01 09:00', null]],
  [{ state: 'ptds_completed' }, ['2020-05-01 09:00', '2020-05-01 11:00']],
  [{ state: '' }, ['', null]],
])('tells the times that matter in the state: %j', (waybill, expected) => {
  expect(funcGetTimeByState({ taskDetailID: 'w', state: '', ...times, ...waybill })).toEqual(expected)
})

it('tells a customer alone whether the whole load was signed for', async () => {
  const names = () =>
    (['ptds_completed', 'ptds_returning', 'ptds_unloading'] as const).map((state, index) =>
      getWaybillStateDispName({ taskDetailID: 'w', state, totalVolume: 10, signVolume: index ? 10 : 9.5 }),
    )
  await signInAs('customer', server)
  expect(names()).toEqual(['异常签收', '已签收', '施工中'])
  await signInAs('scheduler', server)
  expect(names()).toEqual(['已完成', '回程中', '施工中'])
})

it('is followed from the plant to its end, and refuses what comes out of turn', async () => {
  registerEvents(StepRegistry)
  const { mixer_drivers } = FlowTable
  const { id } = await signInAs('driver', server)
  const { world } = server
  const truck = world.cars.rows.find(({ driverIDs }) => driverIDs.includes(id))
  const order = world.orders.rows.find(({ state }) => state === 'pts_progressing')
  if (!truck || !order) throw new Error('no work for the driver')
  const sent = sendTruck(world, order, Object.assign(truck, { driverID: id }), 10)

  const store = useWaybillStore()
  await store.fetchWaybillsForRefreshForDriver({ id, data: { sort: '-createTime', skip: 0, limit: 10 } })
  const row = () => store.getAllWaybill.find(({ taskDetailID }) => taskDetailID === sent.taskDetailID)
  store.setWaybillOID(sent)
  expect(await startFuncList({}, mixer_drivers.fetchWaybillInfo)).toEqual({})
  expect(useOrderStore().getOrderInfo?.taskID).toBe(order.taskID)
  expect(useProjectStore().getProjectInfo?.contractID).toBe(order.contractID)

  const unload = () => store.actionsUnloading({ id: sent.taskDetailID, data: {} })
  const complete = () => store.waybillComplete({ id: sent.taskDetailID, data: { notes: '司机端手动完成货单' } })
  await expect(complete()).rejects.toThrow()
  await expect(unload()).rejects.toThrow()
  expect([useAppStore().getSnackBar.text, store.getWaybillInfo.state]).toEqual(['waybill state error', 'ptds_waiting'])

  enter(world, sent, 'ptds_delaying')
  await unload()
  expect([store.getWaybillInfo.state, row()?.state]).toEqual(['ptds_unloading', 'ptds_unloading'])
  enter(world, sent, 'ptds_unloading')
  Object.assign(sent, { notes: '泵管堵了' })
  await startFuncList({}, mixer_drivers.refreshWaybillByOID)
  expect(row()?.notes).toBe('泵管堵了')

  await store.actionsSign({ id: sent.taskDetailID, data: { source: 'prso_manual', signVolume: 9.5 } })
  expect(store.getWaybillInfo).toMatchObject({ signVolume: 9.5, taskDetailNo: sent.taskDetailNo })
  await complete()
  expect(sent).toMatchObject({ state: 'ptds_completed', notes: '司机端手动完成货单' })
  await expect(unload()).rejects.toThrow()

  store.setWaybillOID({ taskDetailID: 'gone' })
  expect(await startFuncList({}, mixer_drivers.fetchWaybillInfo)).toMatchObject({ stoppedAt: 'fetchWaybillInfo' })
  expect(store.getWaybillInfo).toEqual({ taskDetailID: '', state: '' })
})
