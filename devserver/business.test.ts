import { beforeEach, describe, expect, test } from 'vitest'
import { demoMobileNo, type DemoRole } from './accounts'
import type { Fields } from './query'
import { as, useLocalServer } from './testing'
import type { Order } from './world/plantTypes'
import { takeOutOfService } from './world/moves/breakdowns'
import { demoUser } from './world/seed/projects'
import { HOME_PLANT } from './world/seed/tenants'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })

const signedIn = async (role: DemoRole) => as(await server.signIn(demoMobileNo(role)))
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
  const call = await signedIn(role)
  const { total, data } = await call('get', `${path}/${idOf(role)}`, { limit: 1, filter: JSON.stringify({ state }) })
  expect([data.length, total > 0]).toEqual([1, true])
})

describe('an order', () => {
  const ACTIONS = '/ibase/api/v1/prd-task/actions'
  let call: ReturnType<typeof as>
  beforeEach(async () => {
    call = await signedIn('customer')
  })

  const booking = (more: Fields = {}): Fields => ({
    contractID: 'contract0001',
    constructionSite: '3#楼',
    strengthNo: 'C30',
    pourWay: 'ptpw_pumping',
    estimatedVolume: 60,
    targetVolume: 30,
    ...more,
  })
  const window = { etCustomerBegin: '2024-05-22T06:00:00+08:00', etCustomerEnd: '2024-05-22T12:00:00+08:00' }

  test('goes through all states from the booking to the first truck', async () => {
    const tasks = [booking(), booking({ constructionSite: '4#楼', state: 'pts_opening' }), booking()]
    await call('post', '/ibase/api/v1/prd-task-sequence', { tasks, ...window, fixedPumpCount: 1 })
    const { data: rows } = await call('get', `/bills/api/v1/prd-task-worker-manager/${idOf('customer')}`, {
      sort: '-taskNo',
      limit: 3,
    })
    const id: string = rows[1].taskID
    expect(rows[1]).toMatchObject({
      constructionSite: '4#楼',
      state: 'pts_signing',
      estimatedTime: window.etCustomerBegin,
    })
    expect(rows[1].prdTaskPump[0]).toEqual({ type: 'ptpt_fixed', quantity: 1 })
    const sequences = await call('get', '/bills/api/v1/prd-task-sequence', { filter: JSON.stringify({ taskID: id }) })
    expect(sequences.data[0].sequenceTask.map(({ taskSid }: { taskSid: string }) => taskSid)).toEqual(
      rows.map(({ taskID }: Order) => taskID).reverse(),
    )

    const move = async (verb: string, body: Fields = {}): Promise<Partial<Order>> =>
      (await call('post', `${ACTIONS}/${verb}/${id}`, body)).data
    expect(await move('approve')).toMatchObject({
      state: 'pts_arranging',
      ecaSalesman: 60,
      etSalesmanEnd: window.etCustomerEnd,
    })
    expect(await move('reserve', { ecphScheduler: 40, priority: 2, constructionWorker: [] })).toMatchObject({
      state: 'pts_arranging',
      ecphScheduler: 40,
      prdTaskWorker: [],
    })
    const arrangement = { arrangeTime: '2024-05-21T08:00:00+08:00', arrangeCA: 60, arrangeCPH: 30 }
    expect(await move('arrange', { ...arrangement, mixers: ['mixer0001'], remark: '先送两车' })).toMatchObject({
      state: 'pts_proportioning',
      scheduledCa: 60,
      ecaScheduler: 60,
      ecphScheduler: 40,
      remark: '先送两车',
    })
    expect(await move('rearrange', { ...arrangement, Mixers: ['mixer0002'], remark: null })).toMatchObject({
      state: 'pts_proportioning',
      remark: '',
      prdTaskMixer: [{ mixerID: 'mixer0002' }],
    })
    // The laboratory makes the mix design in the meantime.
    server.world.clock.advance(6 * 3_600_000)
    expect(await move('open', { reportCA: 10, arrangeCPH: 30 })).toMatchObject({ state: 'pts_opening', reportCa: 10 })

    server.world.clock.advance(3 * 3_600_000)
    expect(server.world.orders.find(id)).toMatchObject({ state: 'pts_opening', mixerSent: 1, signVolume: 10 })
  })

  test('is filtered by its booked time until it has an arranged time', async () => {
    const { taskID } = (
      await call('post', '/ibase/api/v1/prd-task', booking({ estimatedTime: window.etCustomerBegin }))
    ).data
    const days = async (): Promise<string[]> => {
      const found: string[] = []
      for (const day of ['2024-05-21', '2024-05-22']) {
        const span = [`${day}T00:00:00+08:00`, `${day}T23:59:59+08:00`]
        const filter = JSON.stringify({ taskID, 'arrangeTime@BETWEEN': span })
        if ((await call('get', '/bills/api/v1/prd-task', { filter })).total) found.push(day)
      }
      return found
    }
    expect(await days()).toEqual(['2024-05-22'])
    await call('post', `${ACTIONS}/approve/${taskID}`, {})
    await call('post', `${ACTIONS}/arrange/${taskID}`, { arrangeTime: '2024-05-21T08:00:00+08:00', arrangeCA: 60 })
    expect(await days()).toEqual(['2024-05-21'])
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
  ] as const)('refuses to %s in the state %s', async (verb, state) => {
    const { taskID } = (await call('post', '/ibase/api/v1/prd-task', booking())).data
    const order = server.world.orders.find(taskID)
    if (order) order.state = state
    expect(await call('post', `${ACTIONS}/${verb}/${taskID}`, {})).toBe('order state error')
    expect(order?.state).toBe(state)
  })

  test('changes together with all orders of its sequence or not at all', async () => {
    await call('post', '/ibase/api/v1/prd-task-sequence', { tasks: [booking(), booking()], ...window })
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
    // The salesman's values start from the customer's latest booking.
    const changed = { state: 'pts_signing', estimatedVolume: 99, ecaSalesman: 99 }
    expect([first, second]).toMatchObject([changed, changed])
  })

  test('can be changed only by users of its site', async () => {
    const foreign = server.world.orders.rows.find(({ contractID }) => contractID === 'contract0008')
    const id = foreign?.taskID
    expect(await call('post', `/ibase/api/v1/prd-task/by-worker/${id}`, {})).toBe('access denied')
    expect(await call('post', `${ACTIONS}/worker/on-duty/${id}`)).toBe('access denied')
    expect(await call('get', `/bills/api/v1/prd-task-worker-manager/${idOf('driver')}`)).toBe('access denied')
    const finished = { ...booking(), contractID: 'contract0012' }
    expect(await call('post', '/ibase/api/v1/prd-task', finished)).toBe('当前合同不在执行中，不能下单')
  })

  test('can have a change request, which only its author can withdraw, and only once', async () => {
    const order = server.world.orders.rows.find(({ state }) => state === 'pts_progressing')
    const request = { taskID: order?.taskID, remark: '加一车', changes: JSON.stringify({ ca: 70 }) }
    const { data } = await call('post', '/ibase/api/v1/prd-task/changes', request)
    expect(data.message).toBe('供货方量变更为70，变更原因：加一车')
    const withdraw = `/ibase/api/v1/cancel/prd-task/changes/${data.taskChangeID}`
    expect(await (await signedIn('sale'))('put', withdraw)).toBe('access denied')
    expect((await call('put', withdraw)).data).toMatchObject({ processRemark: '撤回变更' })
    expect(await call('put', withdraw)).toBe('order state error')
  })
})

test('a driver can go on duty, pause and go off duty only as the rules allow', async () => {
  const { cars, users } = server.world
  const call = await signedIn('driver')
  const duty = async (verb: string, id: string) => {
    const reply = await call('put', `/ibase/api/v1/mixing-truck/${verb}/${id}`)
    return reply.data?.state ?? reply
  }
  const own = cars.rows.find(({ driverID }) => driverID === idOf('driver'))
  const [free, other] = cars.rows.filter(({ state, carID }) => state === 'scst_in' && carID !== own?.carID)
  if (!own || !free || !other) throw new Error('no trucks')
  expect(await duty('off-duty', own.carID)).toBe('vehicle state error')
  expect(await duty('driver/on-duty', other.carID)).toMatch(/^an other driver is on duty, please contact \S/)
  Object.assign(free, { driverID: '', onDutyDriverOID: '', state: 'scst_offduty' })
  expect(await duty('driver/on-duty', free.carID)).toBe("you are not in mixer's binded driver list")
  free.driverIDs += `,${idOf('driver')}`
  expect(await duty('driver/on-duty', free.carID)).toBe('scst_in')
  expect(free.onDutyDriverName).toBe(users.find(idOf('driver'))?.name)
  expect(await duty('stand-by', free.carID)).toBe('vehicle state error')
  expect(await duty('pause', free.carID)).toBe('scst_suspended')
  expect(await duty('stand-by', free.carID)).toBe('scst_in')
  expect(await duty('off-duty', free.carID)).toBe('scst_offduty')
  expect(await duty('pause', other.carID)).toBe('access denied')
  expect(await duty('pause', 'nowhere')).toBe('vehicle not found')
})

test('a load can be unloaded at a pump, partly accepted and completed', async () => {
  const call = await signedIn('driver')
  const waybill = server.world.waybills.rows.find(
    ({ driverID, state }) => driverID === idOf('driver') && state === 'ptds_delivering',
  )
  if (!waybill) throw new Error('no load')
  const { taskDetailID: id, totalVolume } = waybill
  const unloading = `/ibase/api/v1/prd-task-detail/unloading/${id}`
  const { data } = await call('put', unloading, { pumpCarID: 'pump02', pumpmanID: idOf('pump') })
  expect(data).toMatchObject({ state: 'ptds_unloading', pumpCarNo: '泵车2', pumpmanName: '吴永刚' })
  expect(await call('put', unloading, {})).toBe('waybill state error')

  const order = server.world.orders.find(waybill.taskID)
  const signedBefore = order?.signVolume ?? 0
  const sign = `/ibase/api/v1/app/prd-task-detail/return/${id}`
  expect(await call('put', sign, { signVolume: totalVolume + 1 })).toBe('sign volume error')
  await call('put', sign, { signVolume: totalVolume - 2, returnReason: '质量不合格' })
  expect(waybill).toMatchObject({ surplusVolume: 2, state: 'ptds_unloading' })
  expect(order?.signVolume).toBe(signedBefore + totalVolume - 2)

  await call('put', `/ibase/api/v1/prd-task-detail/complete/${id}`, { notes: '司机端手动完成货单' })
  expect(server.world.cars.find(waybill.carID)).toMatchObject({ state: 'scst_suspended', surplusAmount: 0 })
})

test('a pump can be arranged, its crew assigned and its task completed', async () => {
  const call = await signedIn('pump')
  const order = server.world.orders.rows.find(
    ({ fixedQuantity = 0, pumpScheduledState }) => fixedQuantity > 0 && pumpScheduledState === 'prdpss_scheduling',
  )
  const row = order?.prdTaskPumpDetail?.find(({ type }) => type === 'ptpt_fixed')
  const task = server.world.pumpTasks.find(row?.prdPumpTask?.sid)
  const pumpmanSids = [idOf('pump')]
  const choice = { taskPumpDetailSid: row?.sid, pumpCarSid: 'pump05', pumpmanSids, pumpDriverSid: '' }
  const step = (verb: string) => call('put', `/ibase/api/v1/prd-pump-task-${verb}/${task?.pumpTaskID}`)

  expect(await call('post', `/ibase/api/v1/prd-task/pumps/${order?.taskID}`, { ...choice, pumpCarSid: 'none' })).toBe(
    'vehicle not found',
  )
  await call('post', `/ibase/api/v1/prd-task/pumps/${order?.taskID}`, choice)
  expect(await step('start')).toBe('state error')
  await call('put', '/ibase/api/v1/prd-pump-task-batch-apply', { taskIDs: [order?.taskID] })
  expect(order?.pumpScheduledState).toBe('prdpss_scheduled')
  await call('put', '/ibase/api/v1/pump/pumpman/on-duty/pump05')
  expect(task).toMatchObject({ state: 'ppts_new', pumpCarNo: '拖泵5', pumpCarOnDutyPumpmanID: idOf('pump') })
  await step('start')
  await step('complete')
  expect(task?.state).toBe('ppts_done')

  const pipes = server.world.pipeTasks.rows.filter(({ taskID }) => taskID === order?.taskID)
  for (const pipemans of [[], [{ pipemanID: idOf('pipe') }]]) {
    for (const { pipeTaskID } of pipes) await call('put', `/ibase/api/v1/prd-pipe-task/${pipeTaskID}`, { pipemans })
    expect(order?.pipeScheduledState).toBe(pipemans.length ? 'prdpss_scheduled' : 'prdpss_scheduling')
  }
  expect(await step('complete')).toBe('state error')
})

test('statistics by hour, day and driver match the records', async () => {
  const call = await signedIn('scheduler')
  const ask = async (filter: Fields) =>
    (await call('get', '/ibase/api/v1/statistics', { sort: 'name', limit: -1, filter: JSON.stringify(filter) })).data
  const sum = (rows: { values: Record<string, number> }[]) =>
    rows.reduce((total, { values }) => total + (values['manufactured-cubic-amount'] ?? 0), 0)
  const today = server.world.waybills.rows.filter(
    ({ tid, endProductionTime, state }) =>
      tid === HOME_PLANT && endProductionTime?.startsWith('2024-05-20') && state !== 'ptds_cancelled',
  )
  const made = today.reduce((total, { totalVolume }) => total + totalVolume, 0)
  const midnight = Date.parse('2024-05-20T00:00:00+08:00') / 1000

  const [day, ...others] = await ask({ obj: 'g', period: 'daily' })
  expect(others).toEqual([])
  expect(day).toMatchObject({ name: '2024-05-20', start: '2024-05-20T00:00:00+08:00' })
  expect(day.values).toMatchObject({ 'manufactured-cubic-amount': made, 'delivery-count': today.length })
  const hours = await ask({ obj: 'g', period: 'hourly', range: 'day', start: midnight })
  expect(sum(hours)).toBe(made)
  expect(hours.at(-1).name.slice(-2)).toBe('14')
  expect(sum(await ask({ obj: 'project', period: 'daily' }))).toBe(made)

  expect(await ask({ obj: 'g', period: 'daily', start: midnight - 777600, end: midnight + 86400 })).toHaveLength(10)
  const year = await ask({
    obj: 'g',
    period: 'monthly',
    range: 'year',
    start: Date.parse('2023-01-01T00:00+08:00') / 1000,
  })
  expect(year.map(({ name }: { name: string }) => name.slice(-2)).join('')).toBe('010203040506070809101112')

  const driverID = idOf('driver')
  const trips = today.filter((waybill) => waybill.driverID === driverID)
  const [own] = await ask({ obj: 'driver', objectID: driverID, period: 'daily', start: 0 })
  expect(own.values['delivery-count']).toBe(trips.length)
  expect(await ask({ obj: 'project', objectID: '', period: 'monthly' })).toEqual([])
  const late = await ask({ obj: 'project', period: 'monthly', $or: [{ 'values.return-amount': { $gt: 0 } }] })
  expect(late.length).toBeGreaterThan(0)
  expect(late.every(({ values }: { values: Record<string, number> }) => Number(values['return-amount']) > 0)).toBe(true)
})

test.each([
  ['yearly', '2024-01-01T00:00:00+08:00', '2025-01-01T00:00:00+08:00'],
  ['daily', '2024-05-20T00:00:00+08:00', '2024-05-20T23:59:59+08:00'],
])('%s trips and returns match the deliveries', async (period, ...span) => {
  const call = await signedIn('scheduler')
  // A truck that breaks down on its way has delivered nothing.
  takeOutOfService(
    server.world,
    server.world.cars.rows.find(({ tid, state }) => tid === HOME_PLANT && state === 'scst_delivering'),
  )
  const sums = async (path: string, time: string, gather: string[], more: Fields = {}) => {
    const filter = JSON.stringify({ [`${time}@BETWEEN`]: span })
    return (await call('get', path, { filter, gather: JSON.stringify(gather), ...more })).gatherResult
  }
  const filter = JSON.stringify({ obj: 'g', period })
  const [{ values }] = (await call('get', '/ibase/api/v1/statistics', { filter })).data
  const trips = await sums('/ibase/api/v1/statistics/detail', 'createTime', ['mixersSent', 'cubicAmount'], {
    group: 'car',
  })
  expect(trips.mixersSent).toBe(values['delivery-count'])
  expect(trips.cubicAmount).toBeCloseTo(values['cubic-amount'])
  const returns = await sums('/bills/api/v1/prd-remain', 'taskDetailCreateTime', ['returnVolume', 'remainVolume'])
  expect([returns.returnVolume, returns.remainVolume]).toEqual([values['return-amount'], values['remain-amount']])
})

test('a boss can access one company, and the boss of a group all of its companies', async () => {
  const single = await signedIn('boss')
  const group = await signedIn('groupBoss')
  const companies = (await group('get', '/user/api/v1/role-able-tenants')).data
  expect(companies.map((company: { tenant_id: string }) => company.tenant_id)).toEqual(['plant0001', 'plant0002'])
  expect((await single('get', '/user/api/v1/tenant-by-token')).data.group_id).not.toBe('plant0001')

  const own = (await single('get', '/boss/api/v1/app/produce-all')).data
  const all = (await group('get', '/boss/api/v1/group/tenants-produce-all', { tenants: "'plant0001','plant0002'" }))
    .data
  expect(own.todayQty).toBeGreaterThan(0)
  expect(all.todayQty).toBeGreaterThan(own.todayQty)
  const count = '/boss/api/v1/group/tenants-produce-count'
  const hours = (await group('get', count, { tenants: 'plant0001', timeLimit: 'today', produceType: 'total' })).data
  expect(hours[0].value).toHaveLength(15)
  expect(hours[0].value.reduce((sum: number, { value }: { value: number }) => sum + value, 0)).toBe(own.todayQty)
  const { pump, unPump } = (await single('get', '/boss/api/v1/app/produce-count', { timeLimit: 'lastYear' })).data
  expect([pump.length, unPump.length]).toEqual([12, 12])
  expect(await group('get', count, { tenants: 'plant0004' })).toBe('tenant access denied')
})

test('the pqe services report errors in the response body', async () => {
  const token = await server.signIn(demoMobileNo('materialDriver'))
  const anybody = as('')
  const ask = async (service: string, body: Fields) => {
    const reply = await anybody('post', `/vantix/webapi/service/pqe/${service}/`, {
      x_token: `Bearer ${token}`,
      ...body,
    })
    return reply.datas?.data ?? reply
  }
  expect(await ask('SvcKroQueryPurchaseQueue', { x_token: 'Bearer x' })).toMatchObject({ code: 'FL' })
  expect(await ask('SvcKroQueryPurchaseQueue', { appCode: 'plant0002' })).toMatchObject({ code: 1 })

  const own = { driverMobile: demoMobileNo('materialDriver') }
  const open = { ...own, state: ['mrs_signing', 'mrs_transportation', 'mrs_waiting', 'mrs_unloading', 'mrs_back'] }
  const [receipt] = (await ask('SvcKroQueryMaterialReceiptList', open)).data.data
  expect(receipt).toMatchObject({ state: 'mrs_transportation', stateContent: '运输中' })
  const change = (state: string) => ask('SvcKroModifyMaterialReceiptState', { sid: receipt.sid, state })
  expect(await change('mrs_completed')).toMatchObject({ code: 1, msg: '货单当前状态不允许该操作' })
  expect(await change('mrs_waiting')).toMatchObject({ code: 0 })
  const { data: queue } = await ask('SvcKroQueryPurchaseQueue', {})
  expect(queue.driverQueue.map(({ plateNumber }: { plateNumber: string }) => plateNumber)).toContain(
    receipt.plateNumber,
  )
  server.world.clock.advance(3_600_000)
  expect(await change('mrs_completed')).toMatchObject({ code: 0 })
})
