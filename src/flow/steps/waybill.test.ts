import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { setWaybillState, sendTruck } from '@devserver/world/logic/waybills'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import { useProjectStore } from '@/store/modules/project'
import { useWaybillStore } from '@/store/modules/waybill'
import { signInAs, useTestStore } from '@/testing/testStore'
import { registerEvents, startFuncList } from '../engine'
import { FlowTable } from '../flowTable'
import { StepRegistry } from '../stepRegistry'

const server = useLocalServer()
useTestStore()

it('moves a waybill from the plant to its completion, and rejects actions in the wrong order', async () => {
  registerEvents(StepRegistry)
  const { mixer_drivers } = FlowTable
  const { id } = await signInAs('driver', server)
  const { world } = server
  const truck = world.cars.rows.find(({ driverIDs }) => driverIDs.includes(id))
  const order = world.orders.rows.find(({ state }) => state === 'pts_progressing')
  if (!truck || !order) throw new Error('no work for the driver')
  const waybill = sendTruck(world, order, Object.assign(truck, { driverID: id }), 10)

  const store = useWaybillStore()
  await store.fetchWaybillsForRefreshForDriver({ id, data: { sort: '-createTime', skip: 0, limit: 10 } })
  const row = () => store.getAllWaybill.find(({ taskDetailID }) => taskDetailID === waybill.taskDetailID)
  store.setWaybillOID(waybill)
  expect(await startFuncList({}, mixer_drivers.fetchWaybillInfo)).toEqual({})
  expect(useOrderStore().getOrderInfo?.taskID).toBe(order.taskID)
  expect(useProjectStore().getProjectInfo?.contractID).toBe(order.contractID)

  const unload = () => store.actionsUnloading({ id: waybill.taskDetailID, data: {} })
  const complete = () => store.waybillComplete({ id: waybill.taskDetailID, data: { notes: '司机端手动完成货单' } })
  await expect(complete()).rejects.toThrow()
  await expect(unload()).rejects.toThrow()
  expect(useAppStore().getSnackBar.text).toBe('货单当前状态不允许该操作')
  expect(store.getWaybillInfo.state).toBe('ptds_waiting')

  setWaybillState(world, waybill, 'ptds_delaying')
  await unload()
  expect([store.getWaybillInfo.state, row()?.state]).toEqual(['ptds_unloading', 'ptds_unloading'])
  Object.assign(waybill, { notes: '泵管堵了' })
  await startFuncList({}, mixer_drivers.refreshWaybillByOID)
  expect(row()?.notes).toBe('泵管堵了')

  await store.actionsSign({ id: waybill.taskDetailID, data: { source: 'prso_manual', signVolume: 9.5 } })
  expect(store.getWaybillInfo).toMatchObject({ signVolume: 9.5, taskDetailNo: waybill.taskDetailNo })
  await complete()
  expect(waybill).toMatchObject({ state: 'ptds_completed', notes: '司机端手动完成货单' })
  await expect(unload()).rejects.toThrow()

  store.setWaybillOID({ taskDetailID: 'gone' })
  expect(await startFuncList({}, mixer_drivers.fetchWaybillInfo)).toMatchObject({ stoppedAt: 'fetchWaybillInfo' })
  expect(store.getWaybillInfo).toEqual({ taskDetailID: '', state: '' })
})
