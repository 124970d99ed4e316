import { beforeEach, expect, test } from 'vitest'
import { demoMobileNo, type DemoRole } from './accounts'
import type { Fields } from './query'
import { createClient, useLocalServer } from './testing'
import type { Order, Waybill } from './world/plantTypes'
import { demoUser } from './world/seed/projects'
import { HOME_PLANT } from './world/seed/tenants'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
const MINUTE = 60_000
const ACTIONS = '/ibase/api/v1/prd-task/actions'
const APPROVED_DAY = '2024-05-23T06:00:00+08:00'

type Client = ReturnType<typeof createClient>
let clients: Record<'customer' | 'scheduler' | 'driver' | 'fleet', Client>
beforeEach(async () => {
  const signIn = async (role: DemoRole) => createClient(await server.signIn(demoMobileNo(role)))
  clients = {
    customer: await signIn('customer'),
    scheduler: await signIn('scheduler'),
    driver: await signIn('driver'),
    fleet: await signIn('fleet'),
  }
  // Make all seeded records older than those that the tests create.
  wait(2)
})

const wait = (minutes: number): void => server.world.clock.advance(minutes * MINUTE)

/** Returns the messages to the demo user of this role, newest first. The kind "user-report" returns their reports. */
async function getMessages(role: keyof typeof clients, kind = 'user-message') {
  const id = demoUser(server.world, role)?.id
  const query = { sort: '-createTime', limit: 100, rolegroup: role }
  return (await clients[role]('get', `/ibase/api/v1/prd-task-msg/${kind}/${id}`, query)).data as Fields[]
}

function sendReport(role: keyof typeof clients, type: string, references: Fields, params: Fields = {}) {
  const body = { type, title: type, body: type, params: JSON.stringify(params), ...references }
  return clients[role]('post', '/bills/api/v1/prd-task-msg', body)
}

/** Books an order as the customer, then approves it for another day and arranges it. */
async function createArrangedOrder(volume: number): Promise<Order> {
  const { customer, scheduler } = clients
  const booking = {
    contractID: 'contract0001',
    constructionSite: '3#楼',
    strengthNo: 'C30',
    pourWay: 'ptpw_self_dump',
    estimatedVolume: volume,
    targetVolume: 30,
    // Forms without a location send an empty one.
    prdTaskGeofence: { center: [], radius: 200, type: '' },
    estimatedTime: '2024-05-22T06:00:00+08:00',
    etCustomerEnd: '2024-05-22T12:00:00+08:00',
  }
  const { taskID } = (await customer('post', '/ibase/api/v1/prd-task', booking)).data
  const approved = { etSalesmanBegin: APPROVED_DAY, etSalesmanEnd: '2024-05-23T12:00:00+08:00' }
  await scheduler('post', `${ACTIONS}/approve/${taskID}`, approved)
  const arrangement = { arrangeTime: '2024-05-20T20:00:00+08:00', arrangeCA: volume, arrangeCPH: 30 }
  await scheduler('post', `${ACTIONS}/arrange/${taskID}`, { ...arrangement, mixers: ['mixer0001'] })
  const order = server.world.orders.find(taskID)
  if (!order) throw new Error('no order')
  return order
}

test('an order can be poured on the day on which it was placed, and continues when the site requests more', async () => {
  const { customer, scheduler } = clients
  const order = await createArrangedOrder(40)
  const { taskID } = order
  expect(order.prdTaskGeofence?.center).toEqual(server.world.projects.find('contract0001')?.geoFence.center)
  wait(6)
  expect(order.state).toBe('pts_progressing')

  const getConfirmationRequest = async () =>
    (await getMessages('customer')).find((message) => message.taskID === taskID)
  expect(await getConfirmationRequest()).toMatchObject({
    type: 'confirm_open_constructionunit',
    state: 'ptms_new',
    taskNo: order.taskNo,
  })
  const params = JSON.stringify({ stageConstructionCubic: 10, estimatedConstructionSpeed: 30 })
  await customer('post', `${ACTIONS}/submitconfirmation/${taskID}`, { type: 'ptcdt_construction', params })
  expect(await getConfirmationRequest()).toMatchObject({ state: 'ptms_processed', processorName: '王海涛' })

  await scheduler('post', `${ACTIONS}/open/${taskID}`, { reportCA: 10, arrangeCPH: 30 })
  wait(240)
  expect(order).toMatchObject({ state: 'pts_opening', signVolume: 10 })

  const changes = { stageConstructionCubic: 30, estimatedConstructionSpeed: 60 }
  await sendReport('customer', 'report_apply_modifyamount', { taskID }, changes)
  const { taskNo, projectName } = order
  expect((await getMessages('scheduler'))[0]).toMatchObject({
    taskNo,
    projectName,
    state: 'ptms_new',
    senderName: '王海涛',
  })
  wait(4)
  expect(order).toMatchObject({ reportCa: 40, scheduledEcph: 60 })
  expect((await getMessages('customer', 'user-report'))[0]).toMatchObject({ taskID, state: 'ptms_processed' })
  expect((await getMessages('scheduler'))[0]?.state).toBe('ptms_processed')
  wait(300)
  expect(order).toMatchObject({ state: 'pts_completed', signVolume: 40 })
})

test('the site must confirm again only if the opening has changed', async () => {
  const { customer, scheduler } = clients
  const order = await createArrangedOrder(40)
  const getRequestStates = async () => {
    const messages = (await getMessages('customer')).filter(({ taskID }) => taskID === order.taskID)
    return messages.map(({ state }) => state)
  }
  const confirm = () =>
    customer('post', `${ACTIONS}/submitconfirmation/${order.taskID}`, { type: 'ptcdt_construction' })
  const arrangement = { arrangeTime: order.arrangeTime, arrangeCA: 40, arrangeCPH: 30 }
  const rearrange = (change: Fields) =>
    scheduler('post', `${ACTIONS}/rearrange/${order.taskID}`, { ...arrangement, ...change })
  wait(6)
  await confirm()
  await rearrange({ remark: '走南门' })
  expect([order.prdTaskCheckDetail?.length, await getRequestStates()]).toEqual([1, ['ptms_processed']])

  await rearrange({ arrangeTime: '2024-05-20T22:00:00+08:00' })
  expect(order).toMatchObject({ prdTaskCheckStatus: [{ state: '' }], prdTaskCheckDetail: [] })
  expect((await getRequestStates()).sort()).toEqual(['ptms_new', 'ptms_processed'])

  await scheduler('post', `${ACTIONS}/unarrange/${order.taskID}`, { remark: '改期' })
  await scheduler('post', `${ACTIONS}/arrange/${order.taskID}`, { ...arrangement, mixers: ['mixer0001'] })
  wait(6)
  expect(order.prdTaskCheckStatus).toMatchObject([{ state: '' }])
  expect((await getRequestStates()).sort()).toEqual(['ptms_invalid', 'ptms_new', 'ptms_processed'])
})

test('an order is closed some hours after its last truck if the site requests no more', async () => {
  const order = await createArrangedOrder(40)
  wait(6)
  await clients.scheduler('post', `${ACTIONS}/open/${order.taskID}`, { reportCA: 10, arrangeCPH: 30 })
  wait(12 * 60)
  expect(order).toMatchObject({ state: 'pts_completed', signVolume: 10 })
})

test('a report that was read is processed for its sender, and a withdrawn one is invalid for its recipients', async () => {
  const order = server.world.orders.rows
    .filter(({ tid, state }) => tid === HOME_PLANT && state === 'pts_opening')
    .at(-1)
  await sendReport('customer', 'report_apply_pause', { taskID: order?.taskID })
  wait(30)
  expect((await getMessages('customer', 'user-report'))[0]?.state).toBe('ptms_new')
  const [pause] = await getMessages('scheduler')
  await clients.scheduler('put', `/ibase/api/v1/prd-task-msg/process/${pause?.taskMsgID}`)
  expect((await getMessages('customer', 'user-report'))[0]).toMatchObject({
    state: 'ptms_processed',
    processorName: '周晓燕',
  })
  expect(order?.state).toBe('pts_opening')

  const { data } = await sendReport('customer', 'report_apply_cancel', { taskID: order?.taskID })
  await clients.customer('put', `/ibase/api/v1/prd-task-msg/cancel/${data.taskMsgID}`, {})
  expect((await getMessages('scheduler'))[0]?.state).toBe('ptms_invalid')
})

test('the site is notified if its order is refused', async () => {
  const { customer, scheduler } = clients
  const booking = { contractID: 'contract0001', constructionSite: '3#楼', strengthNo: 'C30' }
  const { taskID } = (await customer('post', '/ibase/api/v1/prd-task', booking)).data
  await scheduler('post', `${ACTIONS}/salesman-cancel/${taskID}`, { cancelRemark: '方量有误' })
  expect((await getMessages('customer'))[0]).toMatchObject({
    taskID,
    title: '订单取消',
    body: expect.stringContaining('方量有误'),
  })
})

test('reading a cancellation request does not cancel the order', async () => {
  const order = await createArrangedOrder(40)
  await sendReport('customer', 'report_apply_cancel', { taskID: order.taskID })
  const [cancellationRequest] = await getMessages('scheduler')
  await clients.scheduler('put', `/ibase/api/v1/prd-task-msg/process/${cancellationRequest?.taskMsgID}`)
  expect(order.state).toBe('pts_proportioning')
})

test('an order shows at which pump the pipes are laid', async () => {
  const { world } = server
  const hasPump = (type: string) => (order: Order) =>
    order.state === 'pts_progressing' && order.prdTaskPumpDetail?.some((pump) => pump.type === type && pump.pumpSid)
  const order = world.orders.rows.find(hasPump('ptpt_fixed'))
  const pump = order?.prdTaskPumpDetail?.find(({ type }) => type === 'ptpt_fixed')
  const pipeTask = world.pipeTasks.rows.find(
    ({ taskPumpID, type }) => taskPumpID === pump?.sid && type === 'pptt_previous',
  )
  const pipeman = createClient(await server.signIn(demoMobileNo('pipe')))
  await pipeman('put', `/ibase/api/v1/prd-pipe-task-complete/${pipeTask?.pipeTaskID}`, {})
  expect(order?.prdTaskCheckStatus).toContainEqual({ type: 'ptcdt_pipe', state: 'ptcds_confirmed' })
  expect(order?.prdTaskCheckDetail).toMatchObject([{ type: 'ptcdt_pipe', pumpSid: pump?.pumpSid }])
})

test('the next arrangement resolves a change request, and an approved change updates the booking', async () => {
  const order = await createArrangedOrder(40)
  expect(order).toMatchObject({ ecaScheduler: 40, ecphScheduler: 30, etSchedulerBegin: APPROVED_DAY })
  const requestVolume = async (ca: number) => {
    const request = { taskID: order.taskID, remark: '加一车', changes: JSON.stringify({ ca }) }
    const { taskChangeID } = (await clients.customer('post', '/ibase/api/v1/prd-task/changes', request)).data
    const arrangement = { arrangeTime: order.arrangeTime, arrangeCA: 52, arrangeCPH: 30 }
    await clients.scheduler('post', `${ACTIONS}/rearrange/${order.taskID}`, arrangement)
    return server.world.alterations.find(taskChangeID)?.processResult
  }
  expect(await requestVolume(52)).toBe(1)
  expect(order).toMatchObject({ estimatedVolume: 52, ecaScheduler: 52, etSchedulerBegin: APPROVED_DAY })
  expect(await requestVolume(90)).toBe(0)
  expect(order.estimatedVolume).toBe(52)
})

test('reports about a load or a truck take effect immediately', async () => {
  const { world } = server
  const id = demoUser(world, 'driver')?.id
  const waybill = world.waybills.rows.find(({ driverID, state }) => driverID === id && state === 'ptds_delivering')
  const car = world.cars.find(waybill?.carID)
  if (!waybill || !car) throw new Error('no load')
  await clients.driver('put', `/ibase/api/v1/prd-task-detail/unloading/${waybill.taskDetailID}`, {})
  const references = { taskID: waybill.taskID, subtaskType: 'ptmst_detail', subtaskID: waybill.taskDetailID }
  const values = {
    signCubic: waybill.totalVolume,
    surplusCubic: 3,
    refuseNotes: '方量多送',
    responsibleParty: '施工方',
  }
  await sendReport('driver', 'report_apply_prd_task_detail_return', references, values)
  expect((await getMessages('scheduler'))[0]?.subtaskID).toBe(waybill.taskDetailID)
  // The end of the trip must not overwrite the reported volumes.
  wait(60)
  expect(waybill).toMatchObject({ signVolume: waybill.totalVolume - 3, surplusVolume: 3, returnReason: '方量多送' })

  const { carID, code: carNo } = car
  await sendReport('driver', 'report_mixing_car_breakdown', { carID, carNo })
  expect([car.state, (await getMessages('fleet'))[0]?.carNo]).toEqual(['scst_maintenance', carNo])
  wait(120)
  expect(car.state).toBe('scst_maintenance')
  await sendReport('driver', 'report_mixing_car_maintenance_completed', { carID, carNo })
  expect(car.state).toBe('scst_in')
})

test('a return that is reported after the trip does not put the concrete back on the truck', async () => {
  const { world } = server
  const id = demoUser(world, 'driver')?.id
  const waybill = world.waybills.rows.find(({ driverID, state }) => driverID === id && state === 'ptds_completed')
  const car = world.cars.find(waybill?.carID)
  const references = { taskID: waybill?.taskID, subtaskType: 'ptmst_detail', subtaskID: waybill?.taskDetailID }
  await sendReport('driver', 'report_apply_prd_task_detail_return', references, { signCubic: 5, surplusCubic: 3 })
  expect(waybill?.signVolume).toBe(5)
  expect(car?.surplusAmount).toBe(0)
})

test('the trucks of a cancelled order return, and the driver and the customer are notified', async () => {
  const { world } = server
  const demoDriverID = demoUser(world, 'driver')?.id
  const getWaybills = (taskID?: string): Waybill[] => world.waybills.rows.filter((waybill) => waybill.taskID === taskID)
  const waybill = world.waybills.rows.find(
    ({ driverID, state }) => driverID === demoDriverID && state === 'ptds_delivering',
  )
  const order = world.orders.find(waybill?.taskID)
  await clients.scheduler('post', `${ACTIONS}/cancel/${order?.taskID}`, { cancelReason: 'weather' })
  expect(order).toMatchObject({ state: 'pts_cancelled', cancelReason: 'weather' })
  const states = new Set(getWaybills(order?.taskID).map(({ state }) => state))
  for (const state of ['ptds_waiting', 'ptds_producing', 'ptds_delivering', 'ptds_delaying'] as const) {
    expect(states).not.toContain(state)
  }
  expect(waybill).toMatchObject({ state: 'ptds_returning', signVolume: 0, returnReason: '订单取消' })
  expect((await getMessages('driver'))[0]).toMatchObject({ title: '订单取消', subtaskNo: waybill?.taskDetailNo })
  expect((await getMessages('customer'))[0]).toMatchObject({ title: '订单取消', taskNo: order?.taskNo })
  wait(180)
  expect(new Set(getWaybills(order?.taskID).map(({ state }) => state))).not.toContain('ptds_returning')
  expect(waybill?.signVolume).toBe(0)
})
