import { beforeEach, describe, expect, test } from 'vitest'
import { demoMobileNo, type DemoRole } from './accounts'
import type { Fields } from './query'
import { createClient, useLocalServer } from './testing'
import type { Order } from './world/plantTypes'
import { takeOutOfService } from './world/logic/breakdowns'
import { demoUser } from './world/seed/projects'
import { HOME_PLANT } from './world/seed/tenants'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })

const signIn = async (role: DemoRole) => createClient(await server.signIn(demoMobileNo(role)))
const idOf = (role: DemoRole): string => demoUser(server.world, role)?.id ?? ''

test.each<[DemoRole, string, string]>([
  ['customer', '/bills/api/v1/construction-manager-contract', 'scs_progressing'],
  ['customer', '/bills/api/v1/contact-active-contract', 'scs_progressing'],
  ['customer', '/bills/api/v1/prd-task-worker-manager', 'pts_opening'],
  ['customer', '/bills/api/v1/prd-task-detail-customer', 'ptds_delivering'],
  ['sale', '/bills/api/v1/salesman-contract', 'scs_progressing'],
  ['sale', '/bills/api/v1/prd-task-sales', 'pts_signing'],
  ['driver', '/ibase/api/v1/prd-task-detail-driver', 'ptds_delivering'],
  ['driver', '/ibase/api/v1/car/driver-bind-car', 'scst_delivering'],
  ['driverAndCustomer', '/ibase/api/v1/prd-task-detail-driver', 'ptds_unloading'],
  ['pump', '/ibase/api/v1/prd-task-detail-pumpman', 'ptds_delivering'],
  ['pump', '/ibase/api/v1/prd-task-detail-pumpman', 'ptds_completed'],
  ...['ppts_new', 'ppts_executing', 'ppts_done'].flatMap((state): [DemoRole, string, string][] => [
    ['pump', '/ibase/api/v1/prd-pump-task-pumpman', state],
    ['pipe', '/ibase/api/v1/prd-pipe-task-pipeman', state],
  ]),
])('%s gets their own records from %s in the state %s', async (role, path, state) => {
  const call = await signIn(role)
  const { total, data } = await call('get', `${path}/${idOf(role)}`, { limit: 1, filter: JSON.stringify({ state }) })
  expect([data.length, total > 0]).toEqual([1, true])
})

describe('an order', () => {
  const ACTIONS = '/ibase/api/v1/prd-task/actions'
  let call: ReturnType<typeof createClient>
  beforeEach(async () => {
    call = await signIn('customer')
  })

  const createBooking = (more: Fields = {}): Fields => ({
    contractID: 'contract0001',
    constructionSite: '3#楼',
    strengthNo: 'C30',
    pourWay: 'ptpw_pumping',
    estimatedVolume: 60,
    targetVolume: 30,
    ...more,
  })
  const bookedPeriod = { etCustomerBegin: '2024-05-22T06:00:00+08:00', etCustomerEnd: '2024-05-22T12:00:00+08:00' }

  test('goes through all states from the booking to the first truck', async () => {
    // The server must ignore the state in a booking.
    const tasks = [createBooking(), createBooking({ constructionSite: '4#楼', state: 'pts_opening' }), createBooking()]
    await call('post', '/ibase/api/v1/prd-task-sequence', { tasks, ...bookedPeriod, fixedPumpCount: 1 })
    const { data: rows } = await call('get', `/bills/api/v1/prd-task-worker-manager/${idOf('customer')}`, {
      sort: '-taskNo',
      limit: 3,
    })
    const id: string = rows[1].taskID
    expect(rows[1]).toMatchObject({
      constructionSite: '4#楼',
      state: 'pts_signing',
      estimatedTime: bookedPeriod.etCustomerBegin,
    })
    expect(rows[1].prdTaskPump[0]).toEqual({ type: 'ptpt_fixed', quantity: 1 })
    const sequences = await call('get', '/bills/api/v1/prd-task-sequence', { filter: JSON.stringify({ taskID: id }) })
    expect(sequences.data[0].sequenceTask.map(({ taskSid }: { taskSid: string }) => taskSid)).toEqual(
      rows.map(({ taskID }: Order) => taskID).reverse(),
    )

    const runAction = async (verb: string, body: Fields = {}): Promise<Partial<Order>> =>
      (await call('post', `${ACTIONS}/${verb}/${id}`, body)).data
    expect(await runAction('approve')).toMatchObject({
      state: 'pts_arranging',
      ecaSalesman: 60,
      etSalesmanEnd: bookedPeriod.etCustomerEnd,
    })
    expect(await runAction('reserve', { ecphScheduler: 40, priority: 2, constructionWorker: [] })).toMatchObject({
      state: 'pts_arranging',
      ecphScheduler: 40,
      prdTaskWorker: [],
    })
    const arrangement = { arrangeTime: '2024-05-21T08:00:00+08:00', arrangeCA: 60, arrangeCPH: 30 }
    expect(await runAction('arrange', { ...arrangement, mixers: ['mixer0001'], remark: '先送两车' })).toMatchObject({
      state: 'pts_proportioning',
      scheduledCa: 60,
      ecaScheduler: 60,
      ecphScheduler: 40,
      remark: '先送两车',
    })
    expect(await runAction('rearrange', { ...arrangement, Mixers: ['mixer0002'], remark: null })).toMatchObject({
      state: 'pts_proportioning',
      remark: '',
      prdTaskMixer: [{ mixerID: 'mixer0002' }],
    })
    // The laboratory makes the mix design in the meantime.
    server.world.clock.advance(6 * 3_600_000)
    expect(await runAction('open', { reportCA: 10, arrangeCPH: 30 })).toMatchObject({
      state: 'pts_opening',
      reportCa: 10,
    })

    server.world.clock.advance(3 * 3_600_000)
    expect(server.world.orders.find(id)).toMatchObject({ state: 'pts_opening', mixerSent: 1, signVolume: 10 })
  })

  test('is filtered by its booked time until it has an arranged time', async () => {
    const { taskID } = (
      await call('post', '/ibase/api/v1/prd-task', createBooking({ estimatedTime: bookedPeriod.etCustomerBegin }))
    ).data
    const getMatchingDays = async (): Promise<string[]> => {
      const matchingDays: string[] = []
      for (const day of ['2024-05-21', '2024-05-22']) {
        const span = [`${day}T00:00:00+08:00`, `${day}T23:59:59+08:00`]
        const filter = JSON.stringify({ taskID, 'arrangeTime@BETWEEN': span })
        if ((await call('get', '/bills/api/v1/prd-task', { filter })).total) matchingDays.push(day)
      }
      return matchingDays
    }
    expect(await getMatchingDays()).toEqual(['2024-05-22'])
    await call('post', `${ACTIONS}/approve/${taskID}`, {})
    await call('post', `${ACTIONS}/arrange/${taskID}`, { arrangeTime: '2024-05-21T08:00:00+08:00', arrangeCA: 60 })
    expect(await getMatchingDays()).toEqual(['2024-05-21'])
  })

  test.each([
    ['approve', 'pts_arranging'],
    ['unapprove', 'pts_proportioning'],
    ['customer-cancel', 'pts_proportioning'],
    ['salesman-cancel', 'pts_opening'],
    ['cancel', 'pts_completed'],
    ['reserve', 'pts_signing'],
    ['arrange', 'pts_signing'],
    ['rearrange', 'pts_arranging'],
    ['unarrange', 'pts_opening'],
    ['open', 'pts_proportioning'],
  ] as const)('rejects the action "%s" in the state %s', async (verb, state) => {
    const { taskID } = (await call('post', '/ibase/api/v1/prd-task', createBooking())).data
    const order = server.world.orders.find(taskID)
    if (order) order.state = state
    expect(await call('post', `${ACTIONS}/${verb}/${taskID}`, {})).toBe('order state error')
    expect(order?.state).toBe(state)
  })

  test('changes together with all orders of its sequence or not at all', async () => {
    await call('post', '/ibase/api/v1/prd-task-sequence', {
      tasks: [createBooking(), createBooking()],
      ...bookedPeriod,
    })
    const [first, second] = server.world.orders.rows.slice(-2)
    if (!first || !second) throw new Error('no orders')
    const body = {
      sid: first.prdSequenceTask?.sid,
      tasks: [first, second].map(({ taskID }) => ({ taskID, estimatedVolume: 99 })),
    }
    second.state = 'pts_proportioning'
    expect(await call('put', '/ibase/api/v1/prd-task-sequence/by-worker', body)).toBe('order state error')
    expect(first.estimatedVolume).toBe(60)
    second.state = 'pts_arranging'
    await call('put', '/ibase/api/v1/prd-task-sequence/by-worker', body)
    // A change by the customer also resets the salesman's values.
    const changed = { state: 'pts_signing', estimatedVolume: 99, ecaSalesman: 99 }
    expect([first, second]).toMatchObject([changed, changed])
  })

  test('loses its pumps when it is changed to be poured without them', async () => {
    const booking = createBooking({ prdTaskPump: [{ type: 'ptpt_car', quantity: 1 }] })
    const { taskID } = (await call('post', '/ibase/api/v1/prd-task', booking)).data
    await call('post', `${ACTIONS}/approve/${taskID}`, {})
    const order = server.world.orders.find(taskID)
    expect(order).toMatchObject({ carQuantity: 1, prdTaskPumpDetail: [{ type: 'ptpt_car' }] })
    await call('post', `/ibase/api/v1/prd-task/by-salesman/${taskID}`, { pourWay: 'ptpw_self_dump' })
    expect(order).toMatchObject({ carQuantity: 0, prdTaskPumpDetail: [] })
  })

  test('cannot be changed by customers of other sites, or booked for a finished project', async () => {
    const otherOrder = server.world.orders.rows.find(({ contractID }) => contractID === 'contract0008')
    const id = otherOrder?.taskID
    expect(await call('post', `/ibase/api/v1/prd-task/by-worker/${id}`, {})).toBe('access denied')
    expect(await call('post', `${ACTIONS}/worker/on-duty/${id}`)).toBe('access denied')
    expect(await call('get', `/bills/api/v1/prd-task-worker-manager/${idOf('driver')}`)).toBe('access denied')
    const finishedProjectBooking = { ...createBooking(), contractID: 'contract0012' }
    expect(await call('post', '/ibase/api/v1/prd-task', finishedProjectBooking)).toBe('当前合同不在执行中，不能下单')
  })

  test('can have a change request, which only its author can withdraw, and only once', async () => {
    const order = server.world.orders.rows.find(({ state }) => state === 'pts_progressing')
    const request = { taskID: order?.taskID, remark: '加一车', changes: JSON.stringify({ ca: 70 }) }
    const { data } = await call('post', '/ibase/api/v1/prd-task/changes', request)
    expect(data.message).toBe('供货方量变更为70，变更原因：加一车')
    const withdrawUrl = `/ibase/api/v1/cancel/prd-task/changes/${data.taskChangeID}`
    expect(await (await signIn('sale'))('put', withdrawUrl)).toBe('access denied')
    expect((await call('put', withdrawUrl)).data).toMatchObject({ processRemark: '撤回变更' })
    expect(await call('put', withdrawUrl)).toBe('order state error')
  })
})

test('a driver can change their duty only if the state of the truck and its assigned drivers allow it', async () => {
  const { cars, users } = server.world
  const call = await signIn('driver')
  const changeDuty = async (verb: string, id: string) => {
    const reply = await call('put', `/ibase/api/v1/mixing-truck/${verb}/${id}`)
    return reply.data?.state ?? reply
  }
  const ownCar = cars.rows.find(({ driverID }) => driverID === idOf('driver'))
  const [freeCar, otherCar] = cars.rows.filter(({ state, carID }) => state === 'scst_in' && carID !== ownCar?.carID)
  if (!ownCar || !freeCar || !otherCar) throw new Error('no trucks')
  expect(await changeDuty('off-duty', ownCar.carID)).toBe('vehicle state error')
  expect(await changeDuty('driver/on-duty', otherCar.carID)).toMatch(/^an other driver is on duty, please contact \S/)
  Object.assign(freeCar, { driverID: '', onDutyDriverOID: '', state: 'scst_offduty' })
  expect(await changeDuty('driver/on-duty', freeCar.carID)).toBe("you are not in mixer's binded driver list")
  freeCar.driverIDs += `,${idOf('driver')}`
  expect(await changeDuty('driver/on-duty', freeCar.carID)).toBe('scst_in')
  expect(freeCar.onDutyDriverName).toBe(users.find(idOf('driver'))?.name)
  expect(await changeDuty('stand-by', freeCar.carID)).toBe('vehicle state error')
  expect(await changeDuty('pause', freeCar.carID)).toBe('scst_suspended')
  expect(await changeDuty('stand-by', freeCar.carID)).toBe('scst_in')
  expect(await changeDuty('off-duty', freeCar.carID)).toBe('scst_offduty')
  expect(await changeDuty('driver/on-duty', freeCar.carID)).toBe('scst_in')
  takeOutOfService(server.world, freeCar)
  expect(await changeDuty('off-duty', freeCar.carID)).toBe('scst_maintenance')
  expect(await changeDuty('pause', otherCar.carID)).toBe('access denied')
  expect(await changeDuty('pause', 'nowhere')).toBe('vehicle not found')
})

test('a load can be unloaded at a pump, partly accepted and completed', async () => {
  const call = await signIn('driver')
  const waybill = server.world.waybills.rows.find(
    ({ driverID, state }) => driverID === idOf('driver') && state === 'ptds_delivering',
  )
  if (!waybill) throw new Error('no load')
  const { taskDetailID: id, totalVolume } = waybill
  const unloadingUrl = `/ibase/api/v1/prd-task-detail/unloading/${id}`
  const { data } = await call('put', unloadingUrl, { pumpCarID: 'pump02', pumpmanID: idOf('pump') })
  expect(data).toMatchObject({ state: 'ptds_unloading', pumpCarNo: '泵车2', pumpmanName: '吴永刚' })
  expect(await call('put', unloadingUrl, {})).toBe('waybill state error')

  const order = server.world.orders.find(waybill.taskID)
  const signedBefore = order?.signVolume ?? 0
  const signUrl = `/ibase/api/v1/app/prd-task-detail/return/${id}`
  expect(await call('put', signUrl, { signVolume: totalVolume + 1 })).toBe('sign volume error')
  await call('put', signUrl, { signVolume: totalVolume - 2, returnReason: '质量不合格' })
  expect(waybill).toMatchObject({ surplusVolume: 2, state: 'ptds_unloading' })
  expect(order?.signVolume).toBe(signedBefore + totalVolume - 2)

  await call('put', `/ibase/api/v1/prd-task-detail/complete/${id}`, { notes: '司机端手动完成货单' })
  expect(server.world.cars.find(waybill.carID)).toMatchObject({ state: 'scst_suspended', surplusAmount: 0 })
})

test('a load that nobody has signed for counts as accepted if the driver completes the trip', async () => {
  const call = await signIn('driver')
  const waybill = server.world.waybills.rows.find(
    ({ driverID, state }) => driverID === idOf('driver') && state === 'ptds_delivering',
  )
  await call('put', `/ibase/api/v1/prd-task-detail/complete/${waybill?.taskDetailID}`, { notes: '司机端手动完成货单' })
  expect(waybill).toMatchObject({ state: 'ptds_completed', signVolume: waybill?.totalVolume, surplusVolume: 0 })
})

test('a pump can be arranged, its crew assigned and its task completed', async () => {
  const call = await signIn('pump')
  const order = server.world.orders.rows.find(
    ({ fixedQuantity = 0, pumpScheduledState }) => fixedQuantity > 0 && pumpScheduledState === 'prdpss_scheduling',
  )
  const row = order?.prdTaskPumpDetail?.find(({ type }) => type === 'ptpt_fixed')
  const task = server.world.pumpTasks.find(row?.prdPumpTask?.sid)
  const pumpmanSids = [idOf('pump')]
  const assignment = { taskPumpDetailSid: row?.sid, pumpCarSid: 'pump05', pumpmanSids, pumpDriverSid: '' }
  const runStep = (verb: string) => call('put', `/ibase/api/v1/prd-pump-task-${verb}/${task?.pumpTaskID}`)

  expect(
    await call('post', `/ibase/api/v1/prd-task/pumps/${order?.taskID}`, { ...assignment, pumpCarSid: 'none' }),
  ).toBe('vehicle not found')
  await call('post', `/ibase/api/v1/prd-task/pumps/${order?.taskID}`, assignment)
  expect(await runStep('start')).toBe('state error')
  await call('put', '/ibase/api/v1/prd-pump-task-batch-apply', { taskIDs: [order?.taskID] })
  expect(order?.pumpScheduledState).toBe('prdpss_scheduled')
  await call('put', '/ibase/api/v1/pump/pumpman/on-duty/pump05')
  expect(task).toMatchObject({ state: 'ppts_new', pumpCarNo: '拖泵5', pumpCarOnDutyPumpmanID: idOf('pump') })
  await runStep('start')
  await runStep('complete')
  expect(task?.state).toBe('ppts_done')

  const pipes = server.world.pipeTasks.rows.filter(({ taskID }) => taskID === order?.taskID)
  for (const pipemans of [[], [{ pipemanID: idOf('pipe') }]]) {
    for (const { pipeTaskID } of pipes) await call('put', `/ibase/api/v1/prd-pipe-task/${pipeTaskID}`, { pipemans })
    expect(order?.pipeScheduledState).toBe(pipemans.length ? 'prdpss_scheduled' : 'prdpss_scheduling')
  }
  expect(await runStep('complete')).toBe('state error')
})

test('statistics by hour, day and driver match the records', async () => {
  const call = await signIn('scheduler')
  const getStatistics = async (filter: Fields) =>
    (await call('get', '/ibase/api/v1/statistics', { sort: 'name', limit: -1, filter: JSON.stringify(filter) })).data
  const sum = (rows: { values: Record<string, number> }[]) =>
    rows.reduce((total, { values }) => total + (values['manufactured-cubic-amount'] ?? 0), 0)
  const todaysWaybills = server.world.waybills.rows.filter(
    ({ tid, endProductionTime, state }) =>
      tid === HOME_PLANT && endProductionTime?.startsWith('2024-05-20') && state !== 'ptds_cancelled',
  )
  const producedVolume = todaysWaybills.reduce((total, { totalVolume }) => total + totalVolume, 0)
  const midnight = Date.parse('2024-05-20T00:00:00+08:00') / 1000

  const [day, ...others] = await getStatistics({ obj: 'g', period: 'daily' })
  expect(others).toEqual([])
  expect(day).toMatchObject({ name: '2024-05-20', start: '2024-05-20T00:00:00+08:00' })
  expect(day.values).toMatchObject({
    'manufactured-cubic-amount': producedVolume,
    'delivery-count': todaysWaybills.length,
  })
  const hours = await getStatistics({ obj: 'g', period: 'hourly', range: 'day', start: midnight })
  expect(sum(hours)).toBe(producedVolume)
  expect(hours.at(-1).name.slice(-2)).toBe('14')
  expect(sum(await getStatistics({ obj: 'project', period: 'daily' }))).toBe(producedVolume)

  // From nine days ago until the end of today, in seconds.
  expect(
    await getStatistics({ obj: 'g', period: 'daily', start: midnight - 777600, end: midnight + 86400 }),
  ).toHaveLength(10)
  const year = await getStatistics({
    obj: 'g',
    period: 'monthly',
    range: 'year',
    start: Date.parse('2023-01-01T00:00+08:00') / 1000,
  })
  expect(year.map(({ name }: { name: string }) => name.slice(-2)).join('')).toBe('010203040506070809101112')

  const driverID = idOf('driver')
  const trips = todaysWaybills.filter((waybill) => waybill.driverID === driverID)
  const [driverStatistics] = await getStatistics({ obj: 'driver', objectID: driverID, period: 'daily', start: 0 })
  expect(driverStatistics.values['delivery-count']).toBe(trips.length)
  expect(await getStatistics({ obj: 'project', objectID: '', period: 'monthly' })).toEqual([])
  const projectsWithReturns = await getStatistics({
    obj: 'project',
    period: 'monthly',
    $or: [{ 'values.return-amount': { $gt: 0 } }],
  })
  expect(projectsWithReturns.length).toBeGreaterThan(0)
  expect(
    projectsWithReturns.every(({ values }: { values: Record<string, number> }) => Number(values['return-amount']) > 0),
  ).toBe(true)
})

test.each([
  ['yearly', '2024-01-01T00:00:00+08:00', '2025-01-01T00:00:00+08:00'],
  ['daily', '2024-05-20T00:00:00+08:00', '2024-05-20T23:59:59+08:00'],
])('%s trips and returns match the statistics', async (period, ...span) => {
  const call = await signIn('scheduler')
  // A truck that breaks down on its way has delivered nothing.
  takeOutOfService(
    server.world,
    server.world.cars.rows.find(({ tid, state }) => tid === HOME_PLANT && state === 'scst_delivering'),
  )
  const getSums = async (path: string, time: string, gather: string[], more: Fields = {}) => {
    const filter = JSON.stringify({ [`${time}@BETWEEN`]: span })
    return (await call('get', path, { filter, gather: JSON.stringify(gather), ...more })).gatherResult
  }
  const filter = JSON.stringify({ obj: 'g', period })
  const [{ values }] = (await call('get', '/ibase/api/v1/statistics', { filter })).data
  const trips = await getSums('/ibase/api/v1/statistics/detail', 'createTime', ['mixersSent', 'cubicAmount'], {
    group: 'car',
  })
  expect(trips.mixersSent).toBe(values['delivery-count'])
  expect(trips.cubicAmount).toBeCloseTo(values['cubic-amount'])
  const returns = await getSums('/bills/api/v1/prd-remain', 'taskDetailCreateTime', ['returnVolume', 'remainVolume'])
  expect([returns.returnVolume, returns.remainVolume]).toEqual([values['return-amount'], values['remain-amount']])
})

test('a boss can access one company, and the boss of a group all of its companies', async () => {
  const boss = await signIn('boss')
  const groupBoss = await signIn('groupBoss')
  const companies = (await groupBoss('get', '/user/api/v1/role-able-tenants')).data
  expect(companies.map((company: { tenant_id: string }) => company.tenant_id)).toEqual(['plant0001', 'plant0002'])
  expect((await boss('get', '/user/api/v1/tenant-by-token')).data.group_id).not.toBe('plant0001')

  const ownTotals = (await boss('get', '/boss/api/v1/app/produce-all')).data
  const groupTotals = (
    await groupBoss('get', '/boss/api/v1/group/tenants-produce-all', { tenants: "'plant0001','plant0002'" })
  ).data
  expect(ownTotals.todayQty).toBeGreaterThan(0)
  expect(groupTotals.todayQty).toBeGreaterThan(ownTotals.todayQty)
  const countUrl = '/boss/api/v1/group/tenants-produce-count'
  const hours = (await groupBoss('get', countUrl, { tenants: 'plant0001', timeLimit: 'today', produceType: 'total' }))
    .data
  expect(hours[0].value).toHaveLength(15)
  expect(hours[0].value.reduce((sum: number, { value }: { value: number }) => sum + value, 0)).toBe(ownTotals.todayQty)
  const { pump, unPump } = (await boss('get', '/boss/api/v1/app/produce-count', { timeLimit: 'lastYear' })).data
  expect([pump.length, unPump.length]).toEqual([12, 12])
  expect(await groupBoss('get', countUrl, { tenants: 'plant0004' })).toBe('tenant access denied')
})

test('the pqe services report errors in the response body, and reject wrong state changes of receipts', async () => {
  const token = await server.signIn(demoMobileNo('materialDriver'))
  const anonymous = createClient('')
  const callService = async (service: string, body: Fields) => {
    const reply = await anonymous('post', `/vantix/webapi/service/pqe/${service}/`, {
      x_token: `Bearer ${token}`,
      ...body,
    })
    return reply.datas?.data ?? reply
  }
  expect(await callService('SvcKroQueryPurchaseQueue', { x_token: 'Bearer x' })).toMatchObject({ code: 'FL' })
  expect(await callService('SvcKroQueryPurchaseQueue', { appCode: 'plant0002' })).toMatchObject({ code: 1 })

  const driverFilter = { driverMobile: demoMobileNo('materialDriver') }
  const openReceipts = {
    ...driverFilter,
    state: ['mrs_signing', 'mrs_transportation', 'mrs_waiting', 'mrs_unloading', 'mrs_back'],
  }
  const [receipt] = (await callService('SvcKroQueryMaterialReceiptList', openReceipts)).data.data
  expect(receipt).toMatchObject({ state: 'mrs_transportation', stateContent: '运输中' })
  const changeState = (state: string) => callService('SvcKroModifyMaterialReceiptState', { sid: receipt.sid, state })
  expect(await changeState('mrs_completed')).toMatchObject({ code: 1, msg: '货单当前状态不允许该操作' })
  expect(await changeState('mrs_waiting')).toMatchObject({ code: 0 })
  const { data: queue } = await callService('SvcKroQueryPurchaseQueue', {})
  expect(queue.driverQueue.map(({ plateNumber }: { plateNumber: string }) => plateNumber)).toContain(
    receipt.plateNumber,
  )
  server.world.clock.advance(3_600_000)
  expect(await changeState('mrs_completed')).toMatchObject({ code: 0 })
})
