import { describe, expect, it } from 'vitest'
import { pathOf } from '@devserver/app'
import { DEMO_PASSWORD } from '@devserver/accounts'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useAppStore } from '../modules/app'
import { useCarStore } from '../modules/car'
import { useLoginStore } from '../modules/login'
import { useOrderStore } from '../modules/order'
import type { OrderState } from '../records/order'
import { RequestError, ConflictError } from './requestError'

const server = useLocalServer()
useTestStore()

const APPROVE = '/ibase/api/v1/prd-task/actions/approve'

/** Loads an order in the state `seen`. On the server, it already has the state `current`. */
async function loadOrder(seen: OrderState, current = seen) {
  await signInAs('sale', server)
  const order = server.world.orders.rows.find(({ state }) => state === 'pts_signing')
  if (!order) throw new Error('no order to approve')
  order.state = seen
  const orders = useOrderStore()
  await orders.fetchOrderByOID({ id: order.taskID })
  order.state = current
  return { id: order.taskID, order, orders }
}

const getShownMessage = () => {
  const { visible, text } = useAppStore().getSnackBar
  return visible ? text : undefined
}

describe('an update', () => {
  it.each([{ lost: true }, { status: 504 }, { status: 502, message: 'Bad Gateway' }])(
    'succeeds if the service applied it, although the response was %j',
    async (fault) => {
      const { id, orders } = await loadOrder('pts_signing')
      server.fail({ path: APPROVE, processed: true, ...fault })
      await orders.approveOrder({ id, data: {} })
      expect([orders.getOrderInfo?.state, getShownMessage()]).toEqual(['pts_arranging', undefined])
    },
  )

  it('succeeds if another user has already made the same change with the same values', async () => {
    const { id, order, orders } = await loadOrder('pts_signing', 'pts_arranging')
    // The service omits pumps with a quantity of zero.
    Object.assign(order, { ecaSalesman: 75, prdTaskPump: [] })
    await orders.approveOrder({ id, data: { ecaSalesman: 75, prdTaskPump: [{ type: 'ptpt_car', quantity: 0 }] } })
    expect(orders.getOrderInfo?.state).toBe('pts_arranging')

    // If the values differ, it is a conflict, both after a refusal and without a response.
    for (const fault of [undefined, { path: APPROVE, status: 504 }]) {
      orders.setOrderByOID({ taskID: id, state: 'pts_signing' })
      if (fault) server.fail(fault)
      await expect(orders.approveOrder({ id, data: { ecaSalesman: 7 } })).rejects.toThrow(ConflictError)
      expect(getShownMessage()).toBe('状态已变更，请查看最新状态')
    }
  })

  it('that keeps the state succeeds only if the record has the new values', async () => {
    const { id, order, orders } = await loadOrder('pts_signing')
    const path = pathOf('PRD_TASK_URL')
    const change = (part: string) => orders.modifyOrder({ id, data: { taskID: id, constructionSite: part } })
    server.fail({ path, status: 504, processed: true, times: 1 })
    await change('3层梁')
    expect([orders.getOrderInfo?.constructionSite, getShownMessage()]).toEqual(['3层梁', undefined])

    const pumps = [{ type: 'ptpt_car', quantity: 3 }] as const
    for (const data of [{ slump: 155 }, { pumpHeight: 0, prdTaskPump: [...pumps] }]) {
      server.fail({ path, status: 504, processed: true, times: 1 })
      await orders.modifyOrder({ id, data })
      expect(orders.getOrderInfo).toMatchObject(data)
      // If the values were the same before, the record cannot tell whether the update was applied.
      server.fail({ path, status: 504, times: 1 })
      await expect(orders.modifyOrder({ id, data })).rejects.toThrow(RequestError)
      useAppStore().setSnackBar({ value: { visible: false } })
    }

    // The update fails if the record has the old value or that of another user. A refusal always fails.
    server.fail({ path, status: 504, times: 1 })
    await expect(change('4层梁')).rejects.toThrow(RequestError)
    Object.assign(order, { constructionSite: '5层梁' })
    server.fail({ path, status: 504, times: 1 })
    await expect(change('6层梁')).rejects.toThrow(RequestError)
    Object.assign(order, { constructionSite: '7层梁' })
    server.fail({ path, message: 'out of order', times: 1 })
    await expect(change('7层梁')).rejects.toThrow(RequestError)
  })

  it('that changes only the planned pumps is recognized as applied', async () => {
    const { id, order, orders } = await loadOrder('pts_arranging')
    Object.assign(order, { ecphScheduler: 40, prdTaskMixer: [], remark: '', priority: 5 })
    await orders.fetchOrderByOID({ id })
    server.fail({ path: '/ibase/api/v1/prd-task/actions/reserve', status: 504, processed: true, times: 1 })
    const plan = {
      ecaScheduler: null,
      ecphScheduler: 40,
      constructionWorker: [],
      priority: 5,
      mixers: [],
      remark: null,
    }
    await orders.reserveOrder({ id, data: { ...plan, fixedPumpCount: 2, truckMountedPumpCount: 1 } })
    expect(getShownMessage()).toBeUndefined()
  })

  it('without a response is not sent again if the record shows that it was applied', async () => {
    const { id, orders } = await loadOrder('pts_signing')
    const countPosts = () => server.requests().filter(({ method }) => method === 'POST').length
    const approve = () => orders.approveOrder({ id, data: {} })
    server.fail({ path: APPROVE, status: 504, processed: true, times: 1 })
    server.fail({ path: pathOf('PRD_TASK_QUERY_URL'), status: 503, times: 2 })
    await expect(approve()).rejects.toThrow(RequestError)
    const before = countPosts()
    await approve()
    expect([orders.getOrderInfo?.state, countPosts()]).toEqual(['pts_arranging', before])
  })

  it('that was applied without a response reports a conflict if another user changes the state before it is sent again', async () => {
    const { id, order, orders } = await loadOrder('pts_signing')
    const approve = () => orders.approveOrder({ id, data: {} })
    server.fail({ path: APPROVE, status: 504, processed: true, times: 1 })
    server.fail({ path: pathOf('PRD_TASK_QUERY_URL'), status: 503, times: 2 })
    await expect(approve()).rejects.not.toThrow(ConflictError)
    order.state = 'pts_cancelled'
    await expect(approve()).rejects.toThrow(ConflictError)
    await expect.poll(getShownMessage).toBe('状态已变更，请查看最新状态')
    expect(order.state).toBe('pts_cancelled')
  })

  it('without a response can be repeated after the user has seen the current state', async () => {
    const { id, order, orders } = await loadOrder('pts_signing')
    const cancel = () => orders.salesmanTerminateOrder({ id, data: { cancelReason: '停电' } })
    server.fail({ path: '/ibase/api/v1/prd-task/actions/salesman-cancel', status: 504, times: 1 })
    server.fail({ path: pathOf('PRD_TASK_QUERY_URL'), status: 503, times: 2 })
    await expect(cancel()).rejects.toThrow(RequestError)
    useAppStore().setSnackBar({ value: { visible: false } })
    order.state = 'pts_arranging'
    await orders.fetchOrderByOID({ id })
    await cancel()
    expect([order.state, getShownMessage()]).toEqual(['pts_cancelled', undefined])
  })

  it('is not overwritten by a stale response that was requested before', async () => {
    const { id, order, orders } = await loadOrder('pts_signing')
    const path = `${pathOf('PRD_TASK_QUERY_URL')}/${id}`
    server.fail({ path, status: 200, data: { ...order }, delay: 200, times: 1 })
    const late = orders.fetchOrderByOID({ id })
    await orders.approveOrder({ id, data: {} })
    await late
    expect(orders.getOrderInfo?.state).toBe('pts_arranging')
  })

  it('that is no longer possible reports a conflict and shows the current state', async () => {
    const { id, orders } = await loadOrder('pts_signing', 'pts_cancelled')
    await expect(orders.approveOrder({ id, data: {} })).rejects.toThrow(ConflictError)
    expect([orders.getOrderInfo?.state, getShownMessage()]).toEqual(['pts_cancelled', '状态已变更，请查看最新状态'])
  })

  it('of several records reports a conflict if another user has changed one of them', async () => {
    await signInAs('sale', server)
    const orders = useOrderStore()
    const [sequence] = server.world.sequences.rows
    const stages = (sequence?.sequenceTask ?? []).flatMap(({ taskSid }) => server.world.orders.find(taskSid) ?? [])
    await orders.fetchOrdersForRefresh({ data: { filter: { state: ['pts_signing'] } } })
    Object.assign(stages.at(-1) ?? {}, { state: 'pts_cancelled' })
    const data = { sid: sequence?.sid, tasks: stages.map(({ taskID }) => ({ taskID })) }
    await expect(orders.approveSequenceOrder({ data })).rejects.toThrow(ConflictError)
    expect([getShownMessage(), stages[0]?.state]).toEqual(['状态已变更，请查看最新状态', 'pts_signing'])
  })

  it('shows the reason of a refusal that does not concern the state', async () => {
    const { id, orders } = await loadOrder('pts_signing', 'pts_cancelled')
    server.fail({ path: APPROVE, message: 'flat tyre' })
    await expect(orders.approveOrder({ id, data: {} })).rejects.not.toThrow(ConflictError)
    expect([orders.getOrderInfo?.state, getShownMessage()]).toEqual([
      'pts_cancelled',
      expect.stringContaining('flat tyre'),
    ])
  })
})

it('shows the new signature if it was saved without a response', async () => {
  const { id } = await signInAs('sale', server)
  const login = useLoginStore()
  server.fail({ path: pathOf('USER_USER_SIGN_URL'), status: 504, processed: true, times: 1 })
  await login.updateUserSign({ id, data: { sign: '/files/signature-2' } })
  expect([login.sign, getShownMessage()]).toEqual(['/files/signature-2', undefined])
})

it('recognizes a password that was changed without a response, at the latest before the next attempt', async () => {
  const { id } = await signInAs('sale', server)
  const path = `/user/api/v1/users/${id}/actions/update-password/new`
  const change = (oldPassword: string, password: string) =>
    useLoginStore().updateUserPwd({ id, data: { oldPassword, password, unlockCode: '' } })
  server.fail({ path, status: 504, processed: true, times: 1 })
  await change(DEMO_PASSWORD, 'secret-2')
  server.fail({ path, status: 504, times: 1 })
  await expect(change('secret-2', 'secret-3')).rejects.toThrow(RequestError)
  await change('secret-2', 'secret-3')
  server.fail({ path, status: 504, processed: true, times: 3 })
  await expect(change('secret-3', 'secret-4')).rejects.toThrow(RequestError)
  await change('secret-3', 'secret-4')
  await expect(change('secret-3', 'secret-4')).rejects.toThrow('400')
})

it('refuses to put a driver on duty on a truck that another driver is using', async () => {
  const driver = await signInAs('driver', server)
  const car = server.world.cars.rows.find(({ driverIDs }) => driverIDs.split(',').includes(driver.id))
  const otherDriver = server.world.users.rows.find(
    ({ id, rights }) => id !== driver.id && rights.includes('driver-login'),
  )
  if (!car || !otherDriver) throw new Error('no truck or no other driver')
  const cars = useCarStore()
  Object.assign(car, { state: 'scst_offduty', driverID: '' })
  await cars.fetchCarInfo({ id: car.carID })
  for (const state of ['scst_in', 'scst_loading'] as const) {
    Object.assign(car, { state, driverID: otherDriver.id, onDutyDriverOID: otherDriver.id })
    await expect(cars.driverOnDuty({ id: car.carID })).rejects.toThrow()
    expect(getShownMessage()).toBe(`另一个司机当班中, 请联系 ${otherDriver.name}`)
  }
})
