import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { DemoRole } from '@devserver/accounts'
import { useLocalServer } from '@devserver/testing'
import type { Order } from '@devserver/world/plantTypes'
import { LoadState } from '@/common/page/loadState'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import { useProjectStore } from '@/store/modules/project'
import type { OrderOption } from '@/store/records/order'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import { dayFromToday } from '@/util/dateUtil'
import { approveOrders, modifyOrders } from './sendGuide'
import { useOrderGuide, type OrderGuide } from './useOrderGuide'

enableAutoUnmount(afterEach)
afterEach(() => void vi.useRealTimers())

beforeEach(() => registerEvents(StepRegistry))

vi.mock('@/ui/alert', { spy: true })
const server = useLocalServer()
useTestStore()

/** Returns the orders of the demo pour that is waiting for approval. */
function getDemoOrders(): Order[] {
  const [sequence] = server.world.sequences.rows
  return (sequence?.sequenceTask ?? []).flatMap(({ taskSid }) => server.world.orders.find(taskSid) ?? [])
}

async function open(role: DemoRole, option: OrderOption, order?: Order): Promise<OrderGuide> {
  await signInAs(role, server)
  useOrderStore().setOrderOption(option)
  useProjectStore().setCurProjectInfo(server.world.projects.rows[0] ?? null)
  if (order) useOrderStore().setOrderOID(order)
  return openGuide()
}

async function openGuide(): Promise<OrderGuide> {
  const guides: OrderGuide[] = []
  mount({ setup: () => (guides.push(useOrderGuide()), () => null) })
  await waitForResponses()
  const [guide] = guides
  if (!guide) throw new Error('no guide')
  return guide
}

async function waitForResponses(): Promise<void> {
  for (let turn = 0; turn < 20; turn += 1) await flushPromises()
}

describe('the order guide', () => {
  it('copies all orders of a pour, for the first day that can be booked', async () => {
    const guide = await open('customer', 'copy', getDemoOrders()[1])
    expect(guide.stages.map(({ constructionSite, stageAmount }) => [constructionSite, stageAmount])).toEqual([
      ['4#楼底板', 60],
      ['4#楼墙柱', 80],
      ['4#楼顶板', 100],
    ])
    expect([guide.curStageId, guide.values.slump]).toEqual([0, 180])
    expect([guide.values.bookDate, guide.values.bookTime]).toEqual([guide.minDate, '上午'])
  })

  it('copies only the cancelled orders of a pour if the copied one is cancelled, because the others are still planned', async () => {
    const [slab, wall, roof] = getDemoOrders()
    for (const refused of [wall, roof]) if (refused) refused.state = 'pts_cancelled'
    const getParts = async (order?: Order) =>
      (await open('customer', 'copy', order)).stages.map(({ constructionSite }) => constructionSite)
    expect(await getParts(roof)).toEqual(['4#楼墙柱', '4#楼顶板'])
    expect(await getParts(slab)).toHaveLength(3)
  })

  it('changes nothing when a copy would exceed five stages', async () => {
    const guide = await open('customer', 'copy', getDemoOrders()[0])
    guide.step = 2
    for (const part of ['女儿墙', '楼梯']) {
      guide.addStage()
      Object.assign(guide.values, { constructionSite: part, stageAmount: 20 })
    }
    const before = JSON.stringify([guide.stages, guide.curStageId])
    guide.copyOrderStage(1)
    expect(JSON.stringify([guide.stages, guide.curStageId])).toBe(before)
    expect(useAppStore().getSnackBar.text).toBe('该阶段的订单创建失败, 订单总数不能超过5')
  })

  it.each([
    // Two requests use this path. Without a response, each is sent twice, so all four must fail. An error response is
    // not retried, so one is enough. It goes to the request for the settings, which is sent first.
    { lost: true, times: 4 },
    { message: 'busy', times: 1 },
  ])("opens only after the plant's settings have loaded, and starts with their values: %o", async (failure) => {
    // A copy keeps the slump of its order.
    const copy = await open('customer', 'copy', getDemoOrders()[0])
    expect(copy.values.slump).toBe(180)
    useOrderStore().setOrderOption('create')
    server.fail({ path: '/user/api/v1/config', ...failure })
    const guide = await openGuide()
    await expect.poll(() => guide.state).toBe(LoadState.failed)
    await guide.load()
    await waitForResponses()
    expect([guide.state, guide.values.slump, guide.values.slumpDeviation]).toEqual([LoadState.finished, 160, 20])
  })

  it.each([{ status: 403 }, { message: 'access denied' }])(
    'uses the default settings if access to them is denied, and opens an order without a sequence: %o',
    async (failure) => {
      server.fail({ path: '/user/api/v1/config', ...failure })
      server.fail({ path: '/bills/api/v1/prd-task-sequence', status: 404 })
      const guide = await open('sale', 'modifyAndApprove', getDemoOrders()[0])
      expect([guide.isOpen, guide.stages.length, guide.periods[0]]).toEqual([true, 1, '全天'])
      expect(useAppStore().getSnackBar.visible).toBe(false)
    },
  )

  it("waits for the plant's booking periods, and then shows the period of the order", async () => {
    const [estimatedTime, etCustomerEnd] = ['2024-05-22T13:00:00+08:00', '2024-05-22T19:00:00+08:00']
    for (const stage of getDemoOrders()) Object.assign(stage, { estimatedTime, etCustomerEnd })
    const periods = server.world.configs.rows.find(({ key }) => key === 'order-book-duration-time')
    if (periods) periods.value = [{ name: '午班', value: { start: 46_800, end: 68_400 } }]
    server.fail({ path: '/user/api/v1/config', message: 'busy', times: 2 })
    const guide = await open('customer', 'modify', getDemoOrders()[0])
    expect([guide.isOpen, guide.state]).toEqual([false, LoadState.failed])
    await guide.load()
    expect([guide.isOpen, guide.values.bookTime]).toEqual([true, '午班'])
  })

  it.each([
    { lost: true, times: 2 },
    { message: 'busy', times: 1 },
  ])('does not open with only part of a pour if the sequence fails to load: %o', async (failure) => {
    server.fail({ path: '/bills/api/v1/prd-task-sequence', ...failure })
    const guide = await open('customer', 'copy', getDemoOrders()[1])
    await expect.poll(() => guide.state).toBe(LoadState.failed)
    await guide.load()
    expect([guide.isOpen, guide.stages.length]).toEqual([true, 3])
  })

  // Each request is sent twice, and the pour has three orders.
  it.each([
    ['/bills/api/v1/prd-task-sequence', 2],
    ['/bills/api/v1/prd-task/', 6],
    ['/base/api/v1/grades', 2],
  ])('opens automatically once the device is back online, if there was no response from %s', async (path, times) => {
    server.fail({ path, lost: true, times })
    const guide = await open('customer', 'copy', getDemoOrders()[1])
    await expect.poll(() => guide.state).toBe(LoadState.failed)
    window.dispatchEvent(new Event('online'))
    await expect.poll(() => [guide.isOpen, guide.stages.length]).toEqual([true, 3])
  })

  it("offers only the strengths in the project's contract, even if the settings fail to load", async () => {
    server.fail({ path: '/user/api/v1/config', lost: true })
    const guide = await open('customer', 'create')
    expect(guide.strengths).toEqual(server.world.projects.rows[0]?.strength?.map(({ strengthNo }) => strengthNo))
  })

  it("offers the contract's strengths, or common ones, to users who may not read those of the plant", async () => {
    server.fail({ path: '/base/api/v1/grades', status: 403 })
    const [order] = getDemoOrders()
    if (order) order.strengthNo = 'C55'
    const [project] = server.world.projects.rows
    if (project) project.strength = [{ strengthNo: 'C30' }, { strengthNo: 'C55' }]
    const copy = await open('customer', 'copy', order)
    expect([copy.isOpen, copy.strengths]).toEqual([true, ['C30', 'C55']])
    copy.step = 2
    copy.goNext()
    expect(copy.step).toBe(3)

    if (project) project.strength = []
    expect((await open('customer', 'create')).strengths).toContain('C25水下')
    expect(useAppStore().getSnackBar.visible).toBe(false)
  })

  it('asks for another strength if the plant no longer offers the strength of a copied stage', async () => {
    const [, wall] = getDemoOrders()
    if (wall) wall.strengthNo = 'C25瓜子片'
    server.fail({ path: '/base/api/v1/grades', delay: 300 })
    const guide = await open('customer', 'copy', wall)
    await expect.poll(() => guide.isOpen).toBe(true)
    guide.step = 2
    guide.goNext()
    expect([guide.step, guide.curStageId, guide.fields.strengthNo.error]).toEqual([2, 1, '该强度已不供应，请重新选择'])
    guide.values.strengthNo = 'C30'
    guide.goNext()
    expect(guide.step).toBe(3)
  })

  it('copies any strength that the plant still makes, and rounds the volume down to whole cubic metres', async () => {
    const [, wall] = getDemoOrders()
    if (wall) Object.assign(wall, { strengthNo: 'C25', estimatedVolume: 12.5 })
    const guide = await open('customer', 'copy', wall)
    expect(guide.strengths).not.toContain('C25')
    guide.step = 2
    guide.goNext()
    expect([guide.step, guide.stages[1]?.stageAmount]).toEqual([3, 12])
  })

  it('updates the default date at midnight unless the user has entered data, and reports an expired date', async () => {
    vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now: new Date('2024-05-20T23:59:30') })
    const [untouched, started, copied] = [
      await open('customer', 'create'),
      await openGuide(),
      await open('customer', 'copy', getDemoOrders()[0]),
    ]
    await started.selectUnloadType('ptpw_self_dump')
    copied.step = 3
    await vi.advanceTimersByTimeAsync(60_000)
    expect([untouched, started, copied].map(({ minDate, values }) => [minDate, values.bookDate])).toEqual([
      ['2024-05-22', '2024-05-22'],
      ['2024-05-22', '2024-05-21'],
      ['2024-05-23', '2024-05-22'],
    ])
    expect([copied.judgeForm(), copied.step, copied.fields.bookDate.error]).toEqual([
      false,
      1,
      '该日期已不能预约，请重新选择',
    ])
    copied.values.bookDate = '2024-05-23'
    expect(copied.judgeForm()).toBe(true)
  })

  it('keeps the entered date and all parts when the user selects another pouring method, or says what changes', async () => {
    const guide = await open('customer', 'create')
    const getState = () => [guide.values.pourWay, guide.values.bookDate, guide.stages.length]
    const { snackbar } = useAppStore()
    await guide.selectUnloadType('ptpw_self_dump')
    expect([...getState(), snackbar.visible]).toEqual(['ptpw_self_dump', dayFromToday(1), 1, false])
    await guide.selectUnloadType('ptpw_pumping')
    expect(useAppStore().getSnackBar.text).toBe(`预约开盘日期已变更为${dayFromToday(2)}`)

    guide.values.bookDate = dayFromToday(9)
    Object.assign(guide.values, { constructionSite: '3层梁板', stageAmount: 120, strengthNo: 'C30' })
    guide.step = 2
    guide.addStage()
    const askUserMock = vi.mocked(askUser).mockReset().mockResolvedValueOnce(false).mockResolvedValueOnce(true)
    await guide.selectUnloadType('ptpw_self_dump')
    expect(getState()).toEqual(['ptpw_pumping', dayFromToday(9), 2])
    expect(askUserMock.mock.lastCall?.[1]).toContain('将删除：3层梁板')
    await guide.selectUnloadType('ptpw_self_dump')
    expect(getState()).toEqual(['ptpw_self_dump', dayFromToday(9), 1])
  })

  it('moves both dates of a plan if another pouring method can only be booked later', async () => {
    const { values, selectUnloadType } = await open('customer', 'batchcreate')
    await selectUnloadType('ptpw_self_dump')
    values.bookDurationFinish = dayFromToday(1)
    await selectUnloadType('ptpw_pumping')
    expect([values.bookDurationStart, values.bookDurationFinish]).toEqual([dayFromToday(2), dayFromToday(2)])
  })

  it("starts with the earliest day that the plant's settings allow", async () => {
    server.world.configs.add({ code: 'app', key: 'app-cs-create-non-pump-order-limit-time', value: 3 })
    const guide = await open('customer', 'create')
    expect([guide.minDate, guide.values.bookDate]).toEqual([dayFromToday(3), dayFromToday(3)])
  })

  it("keeps the order's features that are not offered for the project", async () => {
    const [order] = getDemoOrders()
    const [offered, other] = ['早强', '抗冻F100'].map((name) =>
      server.world.features.rows.find((one) => one.name === name),
    )
    const entry = (id = '') => ({ characteristicID: id, numberCubic: 3, data2: 70 })
    if (order) order.prdTaskCharacteristic = [entry(offered?.featureID), entry(other?.featureID)]
    const guide = await open('customer', 'modify', order)
    expect(guide.featureChoice.selectedFeatures).toEqual(['早强'])

    guide.getFeatureFromChild(['抗渗P6'], { 抗渗P6: [0, 0] })
    const chosen = guide.values.prdTaskCharacteristic.map(({ characteristicID }) => characteristicID)
    expect(chosen).toEqual([server.world.features.rows[0]?.featureID, other?.featureID])
  })

  it('offers no pouring methods if the contract is not in progress', async () => {
    await signInAs('customer', server)
    useProjectStore().setCurProjectInfo(server.world.projects.rows[11] ?? null)
    useOrderStore().setOrderOption('create')
    const guide = await openGuide()
    expect(guide.pourWays).toEqual([])
    expect(useAppStore().getSnackBar.text).toBe('当前合同不在执行中，不能下单')
  })

  it('moves a booking time in the past to tomorrow, and shows the reason once', async () => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-05-20T13:00:00+08:00') })
    const guide = await open('sale', 'create')
    guide.values.pourWay = 'ptpw_pumping'
    Object.assign(guide.values, { truckMountedPumpCount: 1, pumpArm: 37, bookDate: '2024-05-20', bookTime: '上午' })
    expect(guide.judgeForm()).toBe(false)
    expect([guide.values.bookDate, guide.fields.bookTime.error]).toEqual(['2024-05-21', '开盘时间必须是未来时间'])
    expect(guide.scheduleRemind).toBe('预约时间必须是未来时间，系统已自动为您调整到第二天')
    expect([guide.judgeForm(), guide.scheduleRemind]).toEqual([true, ''])

    Object.assign(guide.values, { bookDate: '2024-05-20', bookTime: '全天' })
    expect(guide.judgeForm()).toBe(true)

    // Only the first step shows the time, so the guide returns to it from the last step.
    guide.step = 3
    vi.setSystemTime(new Date('2024-05-22T13:00:00+08:00'))
    expect([guide.judgeForm(), guide.step]).toEqual([false, 1])
  })
})

describe('reloading the orders before a change is sent', () => {
  it("shows the salesman the customer's new values, and keeps the salesman's own input", async () => {
    const [order, wall] = getDemoOrders()
    const guide = await open('sale', 'modifyAndApprove', order)
    guide.values.remark = '走南门'
    expect(await guide.confirmUnchanged()).toBe(true)
    Object.assign(order ?? {}, { estimatedVolume: 333, constructionSite: '5#楼底板' })
    expect(await guide.confirmUnchanged()).toBe(false)
    await expect.poll(() => useAppStore().getSnackBar.text).toBe('订单已变更，请核对后再提交')
    const { remark, stageAmount, constructionSite } = guide.values
    expect([remark, stageAmount, constructionSite]).toEqual(['走南门', 333, '5#楼底板'])
    expect(await guide.confirmUnchanged()).toBe(true)

    // If one order of a pour has been cancelled, the others can still be approved.
    Object.assign(wall ?? {}, { state: 'pts_cancelled' })
    expect(await guide.confirmUnchanged()).toBe(false)
    expect([guide.stages.length, await guide.confirmUnchanged()]).toEqual([2, true])
  })

  it('tells customers if their order has been approved meanwhile, and asks before the next attempt revokes the approval', async () => {
    const [order] = getDemoOrders()
    const guide = await open('customer', 'modify', order)
    for (const stage of getDemoOrders()) stage.state = 'pts_arranging'
    const askUserMock = vi.mocked(askUser).mockReset().mockResolvedValue(false)
    await modifyOrders(guide)
    expect(useAppStore().getSnackBar.text).toBe('状态已变更，请查看最新状态')
    await modifyOrders(guide)
    expect(askUserMock.mock.lastCall?.[0]).toContain('将由厂商重新审核，是否继续?')
    expect(order?.state).toBe('pts_arranging')
  })

  it("keeps the orders and the user's input if it fails", async () => {
    const guide = await open('sale', 'modifyAndApprove', getDemoOrders()[0])
    guide.values.remark = '走南门'
    server.fail({ path: '/bills/api/v1/prd-task', status: 500, message: 'busy' })
    expect([await guide.confirmUnchanged(), guide.values.remark, guide.stages.length]).toEqual([false, '走南门', 3])
    expect(guide.isOpen).toBe(true)
  })
})

describe('a change is sent', () => {
  type Case = [role: DemoRole, option: OrderOption, state: Order['state'], endpoint: string, message: string]

  async function change([role, option, state]: Case): Promise<string[]> {
    for (const order of getDemoOrders()) order.state = state
    const guide = await open(role, option, getDemoOrders()[0])
    const askUserMock = vi.mocked(askUser).mockReset().mockResolvedValue(true)
    await (option === 'modifyAndApprove' ? approveOrders(guide) : modifyOrders(guide))
    const revokesApproval = role === 'customer' && state === 'pts_arranging'
    const approvesOthers = option === 'modifyAndApprove' && guide.stages.length > 1
    expect(askUserMock).toHaveBeenCalledTimes(revokesApproval || approvesOthers ? 1 : 0)
    const sent = server.requests().filter(({ method }) => method !== 'GET')
    return [
      ...sent.map(({ method, path }) => `${method} ${path.split('/api/v1/')[1]}`),
      useAppStore().getSnackBar.text ?? '',
    ]
  }

  it.each<Case>([
    ['customer', 'modify', 'pts_signing', 'PUT prd-task-sequence/by-worker', '修改3个订单成功'],
    ['customer', 'modify', 'pts_arranging', 'PUT prd-task-sequence/by-worker', '修改3个订单成功'],
    ['sale', 'modify', 'pts_signing', 'PUT prd-task-sequence', '修改3个订单成功'],
    ['sale', 'modifyApproved', 'pts_arranging', 'PUT prd-task-sequence/by-salesman', '修改3个订单成功'],
    ['sale', 'modifyAndApprove', 'pts_signing', 'PUT prd-task-sequence/actions/approve', '修改3个订单成功，并审核通过'],
  ])('for a whole pour (role %s, option %s, state %s) with %s', async (...row) => {
    expect(await change(row)).toEqual(row.slice(3))
  })

  it.each<[...Case, parts: string[]]>([
    [
      'customer',
      'modify',
      'pts_signing',
      'PUT prd-task-sequence/by-worker',
      '修改2个订单成功',
      ['4#楼底板', '4#楼墙柱'],
    ],
    ['sale', 'modify', 'pts_signing', 'PUT prd-task', '订单修改成功', ['4#楼底板']],
    ['sale', 'modifyAndApprove', 'pts_signing', 'POST prd-task/actions/approve', '修改并审核通过', ['4#楼底板']],
    ['sale', 'modifyApproved', 'pts_arranging', 'POST prd-task/by-salesman', '订单修改成功', ['4#楼墙柱']],
  ])(
    'for the remaining orders of a pour (role %s, option %s, state %s) with %s',
    async (role, option, state, endpoint, message, parts) => {
      const states = ['pts_signing', 'pts_arranging', 'pts_cancelled'] as const
      getDemoOrders().forEach((order, index) => (order.state = states[index] ?? state))
      const guide = await open(role, option, getDemoOrders()[states.indexOf(state as 'pts_signing')])
      expect(guide.stages.map(({ constructionSite }) => constructionSite)).toEqual(parts)
      const askUserMock = vi.mocked(askUser).mockReset().mockResolvedValue(true)
      await (option === 'modifyAndApprove' ? approveOrders(guide) : modifyOrders(guide))
      expect(askUserMock).toHaveBeenCalledTimes(role === 'customer' ? 1 : 0)
      const [sent] = server.requests().filter(({ method }) => method !== 'GET')
      expect(`${sent?.method} ${sent?.path}`).toContain(endpoint.replace(' ', ' /api/v1/'))
      expect(useAppStore().getSnackBar.text).toBe(message)
    },
  )

  it.each<Case>([
    ['customer', 'modify', 'pts_arranging', 'POST prd-task/by-worker', '订单修改成功'],
    ['sale', 'modify', 'pts_signing', 'PUT prd-task', '订单修改成功'],
    ['sale', 'modifyApproved', 'pts_arranging', 'POST prd-task/by-salesman', '订单修改成功'],
    ['sale', 'modifyAndApprove', 'pts_signing', 'POST prd-task/actions/approve', '修改并审核通过'],
  ])('for a single order (role %s, option %s, state %s) with %s', async (...row) => {
    const [order] = getDemoOrders()
    server.fail({ path: '/bills/api/v1/prd-task-sequence', message: 'not found' })
    const [endpoint, message] = await change(row)
    expect([endpoint, message]).toEqual([`${row[3]}/${order?.taskID}`, row[4]])
  })

  it.each([
    ['pts_signing', ['一起下单的其他订单也会修改：4#楼底板、4#楼顶板，是否继续?']],
    [
      'pts_arranging',
      [
        '当前订单序列有待计划的订单，提交修改后，将由厂商重新审核，是否继续?',
        '一起下单的其他订单也会修改：4#楼底板、4#楼顶板',
      ],
    ],
  ] as const)(
    'only after the user agrees that it also affects the other orders (state %s)',
    async (state, question) => {
      for (const order of getDemoOrders()) order.state = state
      const guide = await open('customer', 'modify', getDemoOrders()[1])
      guide.values.bookDate = dayFromToday(9)
      const askUserMock = vi.mocked(askUser).mockReset().mockResolvedValue(false)
      await modifyOrders(guide)
      expect(askUserMock.mock.lastCall?.slice(0, 2)).toEqual(question)
      expect(server.requests().filter(({ method }) => method !== 'GET')).toEqual([])
    },
  )

  it('with values in the same format in which the service returned them', async () => {
    for (const order of getDemoOrders()) Object.assign(order, { distance: '12.5', taskNo: 2405200037 })
    await modifyOrders(await open('sale', 'modify', getDemoOrders()[0]))
    const sent = server.requests().find(({ method }) => method === 'PUT')
    expect(sent?.body).toMatchObject({ tasks: getDemoOrders().map(({ distance, taskNo }) => ({ distance, taskNo })) })
  })

  it('with the same haul distances, even if the project now has another length for one of them', async () => {
    const [order] = getDemoOrders()
    const project = server.world.projects.find(order?.contractID)
    const [mainRoute, detour] = project?.totalDistances ?? []
    if (!mainRoute || !detour) throw new Error('the project has no two distances')
    const prdTaskTotalDist = [
      { ...mainRoute, isDefault: 1 as const },
      { ...detour, isDefault: 0 as const },
    ]
    for (const one of getDemoOrders()) Object.assign(one, { prdTaskTotalDist })
    mainRoute.totalDist += 2
    const guide = await open('sale', 'modify', order)
    expect(guide.values.totalDistances).toEqual(guide.distances)
    await modifyOrders(guide)
    const sent = server.requests().find(({ method }) => method === 'PUT')
    const distances = prdTaskTotalDist.map(({ contractTotalDistID, isDefault }) => ({ contractTotalDistID, isDefault }))
    expect(sent?.body).toMatchObject({ tasks: getDemoOrders().map(() => ({ prdTaskTotalDist: distances })) })
  })
})
