import type { Page } from '@playwright/test'
import { button } from './fields'
import { expect, simulateReconnect, test, type Server } from './fixtures'

const NOW = '2024-05-20T10:00:00+08:00'

const field = (page: Page, name: string) => page.getByRole('group', { name, exact: true })
/** Taps the button below the form, not that of a dialog. */
const confirm = (page: Page) => page.locator('.kro-bottom-btn').getByRole('button', { name: '确定' }).click()
const closeDialog = (page: Page) => page.getByRole('dialog').getByRole('button', { name: '确定' }).click()

const foreman = { name: '顾建华', mobileNo: '13700008888' }

const slab = {
  taskID: 'slab',
  taskNo: 'D240520-001',
  contractID: 'garden',
  projectName: '湖滨花园二期',
  constructionSite: '3层梁板',
  state: 'pts_arranging',
  pourWay: 'ptpw_pumping',
  prdTaskPump: [{ type: 'ptpt_car', quantity: 1 }],
  strengthNo: 'C30',
  createTime: NOW,
  estimatedTime: '2024-05-20T12:00:00+08:00',
  etCustomerEnd: '2024-05-20T18:00:00+08:00',
  estimatedVolume: 120,
  targetVolume: 35,
}

/** Gives the plant a single order and opens it from the production plan. */
async function openOrder(page: Page, server: Server, signIn: (role: 'scheduler') => Promise<void>, order: object) {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  await server.replace('projects', [
    { contractID: 'garden', projectName: slab.projectName, constructionMember: [{ ...foreman, contactID: 'foreman' }] },
  ])
  await server.replace('orders', [{ ...slab, ...order }])
  await signIn('scheduler')
  await page.getByText('生产计划', { exact: true }).click()
  await page.getByRole('button').filter({ hasText: '3层梁板' }).click()
}

async function choose(page: Page, name: string, ...options: string[]): Promise<void> {
  await field(page, name).getByRole('button').click()
  for (const option of options) await button(page, option).click()
}

async function fill(page: Page, name: string, text: string): Promise<void> {
  await field(page, name).getByRole('textbox').fill(text)
}

async function pickFromMenu(page: Page, entry: string): Promise<void> {
  await button(page, '菜单').click()
  await page.getByRole('menuitem', { name: entry }).click()
}

async function getRequestBodies(server: Server, action: string): Promise<(Record<string, unknown> | undefined)[]> {
  const requests = await server.requests()
  return requests.filter(({ path }) => path.endsWith(`/actions/${action}/slab`)).map(({ body }) => body)
}

test('a dispatcher plans an order, arranges its production, reschedules it and cancels the arrangement', async ({
  page,
  server,
  signIn,
}) => {
  await openOrder(page, server, signIn, { prdTaskWorker: null, prdTaskMixer: null })

  // The contract is needed only to choose the site's workers. This order has none.
  await server.fail({ path: '/bills/api/v1/sal-contract/', status: 500 })
  await button(page, '计划开盘').click()
  await fill(page, '计划供货速度', '40')
  await choose(page, '开启楼号', '1号线')
  await closeDialog(page)
  await confirm(page)
  await expect(page.getByText('开盘计划已保存')).toBeVisible()
  await expect(button(page, '安排生产')).toBeVisible()
  expect(await getRequestBodies(server, 'reserve')).toMatchObject([
    { ecphScheduler: 40, truckMountedPumpCount: 1, priority: 1 },
  ])
  await server.clearFaultsAfterUse()

  // If the contract fails to load, confirming the form loads it again. Otherwise, the order would lose its workers.
  await server.change('orders', 'slab', { prdTaskWorker: [{ memberUser: foreman }] })
  await server.fail({ path: '/bills/api/v1/sal-contract/', status: 500, times: 2 })
  await button(page, '计划开盘').click()
  await server.waitForFaults()
  await confirm(page)
  await expect(button(page, '泵送安排')).toBeVisible()
  expect((await getRequestBodies(server, 'reserve')).at(-1)).toMatchObject({ constructionWorker: [{ sid: 'foreman' }] })

  await button(page, '安排生产').click()
  await field(page, '安排开盘日期').getByRole('button').click()
  await page.getByRole('dialog').getByText('20', { exact: true }).click()
  await closeDialog(page)
  await choose(page, '安排开盘时间', '09:00')
  await expect(page.getByText('安排开盘时间必须是未来时间，系统已自动为您调整到下一个整点')).toBeVisible()
  await expect(field(page, '安排开盘时间').getByRole('button')).toHaveText('11:00')
  await fill(page, '安排供货方量', '118.8')
  await fill(page, '安排供货速度', '40')
  await confirm(page)
  await expect(page.getByText('已安排生产，配比启用后即可开盘')).toBeVisible()
  await expect(button(page, '变更安排')).toBeVisible()
  expect(await getRequestBodies(server, 'arrange')).toMatchObject([
    { arrangeTime: '2024-05-20T11:00:00+08:00', arrangeCA: 118, arrangeCPH: 40, remark: null },
  ])
  await button(page, '返回').click()
  await expect(page.getByText('总计1单 118.0方')).toBeVisible()
  await page.getByRole('button').filter({ hasText: '3层梁板' }).click()

  const dialog = page.getByText('有固定泵或者汽车泵的泵送订单变更开盘时间后需要重新计划，是否继续?')
  // The form opens only after the mixing lines have loaded. Otherwise, saving it would remove those of the order.
  await server.fail({ path: '/base/api/v1/rmcplants', message: '暂时无法读取', times: 1 })
  await button(page, '变更安排').click()
  await button(page, '重试').click()
  await field(page, '安排开盘时间').getByRole('button').click()
  // The current hour is in the middle of the list.
  for (const hour of ['10:00', '13:00']) await expect(button(page, hour)).toBeInViewport()
  await button(page, '14:00').click()
  await confirm(page)
  await expect(dialog).toBeVisible()
  await button(page, '否').click()
  await expect(dialog).toBeHidden()
  expect(await getRequestBodies(server, 'rearrange')).toEqual([])
  await confirm(page)
  await button(page, '是').click()
  await expect(page.getByText('安排已变更')).toBeVisible()
  await expect(page.getByText('2024-05-20 14:00')).toBeVisible()
  await expect(button(page, '变更安排')).toBeVisible()
  const [mixers] = (await getRequestBodies(server, 'arrange')).map((body) => body?.mixers)
  expect(mixers).toEqual([expect.any(String)])
  expect(await getRequestBodies(server, 'rearrange')).toMatchObject([
    { arrangeTime: '2024-05-20T14:00:00+08:00', Mixers: mixers },
  ])

  await pickFromMenu(page, '取消安排')
  await confirm(page)
  await expect(page.getByText('取消原因不能为空')).toBeVisible()
  await fill(page, '取消原因', '工地停电')
  await confirm(page)
  await expect(button(page, '安排生产')).toBeVisible()
  expect(await getRequestBodies(server, 'unarrange')).toEqual([{ remark: '工地停电' }])
})

test('a dispatcher can start the supply of an order, and cancel it only with a reason and a responsible party', async ({
  page,
  server,
  signIn,
}) => {
  const site = { type: 'ptcdt_construction', state: 'ptcds_confirmed' }
  await openOrder(page, server, signIn, {
    state: 'pts_progressing',
    arrangeTime: '2024-05-20T11:00:00+08:00',
    scheduledCa: 118,
    scheduledEcph: 40,
    prdTaskCheckStatus: [site],
    prdTaskCheckDetail: [
      {
        ...site,
        checkTime: '2024-05-20T09:30:00+08:00',
        checkerUser: { name: '顾建华' },
        params: JSON.stringify({ stageConstructionCubic: 30, estimatedConstructionSpeed: 101 }),
        attachments: [{ uri: '/fs/files/attachments/site.png' }],
      },
    ],
  })

  // With this setting, the form proposes the volume that the site has requested, not the arranged one.
  await server.change('configs', 'default-report-ca', { value: 0 })
  await button(page, '开盘').click()
  await expect(page.getByText('工地就绪')).toBeVisible()
  await expect(page.getByText('05-20 09:30 顾建华已确认')).toBeVisible()
  await expect(button(page, '查看图片')).toBeVisible()
  await expect(field(page, '初始报方').getByRole('textbox')).toHaveValue('30')
  await confirm(page)
  await expect(page.getByText('供货速度不能超过100方/小时')).toBeVisible()
  await fill(page, '供货速度', '100')
  await confirm(page)
  await expect(page.getByText('供应中').first()).toBeVisible()
  expect(await getRequestBodies(server, 'open')).toEqual([{ reportCA: 30, arrangeCPH: 100 }])

  // The reasons fail to load at first. Opening their list loads them again.
  await server.fail({ path: '/user/api/v1/config', message: 'out of order', times: 1 })
  await button(page, '取消订单').click()
  await expect(page.getByText('out of order')).toBeVisible()
  await confirm(page)
  await expect(page.getByText('责任方不能为空')).toBeVisible()
  await choose(page, '责任方', '施工方')
  await choose(page, '取消原因', '施工计划变更')
  await fill(page, '取消备注', '改到六月')
  await confirm(page)
  await expect(page.getByText('已取消')).toBeVisible()
  await expect(button(page, '取消订单')).toBeHidden()
  await expect(page.getByText('取消原因 : 施工计划变更(施工方)')).toBeVisible()
  expect(await getRequestBodies(server, 'cancel')).toMatchObject([{ cancelRemark: '改到六月' }])
})

test('the form for starting the supply applies late settings, shows when the site is ready, and closes if another user has started the supply', async ({
  page,
  server,
  signIn,
}) => {
  const arranged = { arrangeTime: '2024-05-20T11:00:00+08:00', scheduledCa: 118, scheduledEcph: 40 }
  await openOrder(page, server, signIn, { state: 'pts_progressing', ...arranged })
  // The settings tell the form to propose the arranged volume of 118 instead of 10.
  await server.fail({ path: '/user/api/v1/config', lost: true })
  await button(page, '开盘').click()
  await expect(field(page, '供货速度').getByRole('textbox')).toHaveValue('40')
  await server.waitForFaults()
  await expect(field(page, '初始报方').getByRole('textbox')).toHaveValue('10')
  await server.clearFaultsAfterUse()
  await server.fail({ path: '/bills/api/v1/prd-task/slab', blocked: true })
  await confirm(page)
  await server.waitForFaults()
  await simulateReconnect(page)
  await expect(field(page, '初始报方').getByRole('textbox')).toHaveValue('118')
  // The order has not changed, but a default value in the form has, and the user must check it.
  await server.clearFaultsAfterUse()
  await expect(page.getByText('订单没有提交，请核对填写内容')).toBeVisible()
  await fill(page, '初始报方', '30')

  await server.change('orders', 'slab', {
    prdTaskCheckStatus: [{ type: 'ptcdt_construction', state: 'ptcds_confirmed' }],
  })
  await simulateReconnect(page)
  await expect(page.getByText('工地就绪')).toBeVisible()
  await server.fail({ path: '/ibase/api/v1/prd-task/actions/open', message: '搅拌楼已停用', times: 1 })
  await confirm(page)
  await expect(page.getByText('搅拌楼已停用')).toBeVisible()
  await expect(field(page, '初始报方').getByRole('textbox')).toHaveValue('30')

  await server.change('orders', 'slab', { state: 'pts_opening' })
  await confirm(page)
  await expect(page.getByText('状态已变更，请查看最新状态')).toBeVisible()
  await expect(page.getByText('供应中').first()).toBeVisible()
  await expect(page).toHaveURL(/productionplanorderinfo$/)
})

test('if the response to an arrangement is lost, the next attempt reports that the first one succeeded', async ({
  page,
  server,
  signIn,
}) => {
  await openOrder(page, server, signIn, {
    arrangeTime: '2024-05-20T14:00:00+08:00',
    scheduledCa: 118,
    scheduledEcph: 40,
  })
  await button(page, '安排生产').click()
  await choose(page, '开启楼号', '1号线')
  await closeDialog(page)
  await server.fail({
    path: '/ibase/api/v1/prd-task/actions/arrange',
    processed: true,
    status: 504,
    delay: 1000,
    times: 1,
  })
  await confirm(page)
  await expect.poll(async () => (await getRequestBodies(server, 'arrange')).length).toBe(1)
  // The app can't read the order either, so it doesn't know whether the arrangement was applied.
  await server.fail({ path: '/bills/api/v1/prd-task/slab', status: 504, times: 2 })
  await server.waitForFaults()
  await expect(page.locator('.kro-bottom-btn').getByRole('button', { name: '确定' })).toBeEnabled()
  await confirm(page)
  await expect(page.getByText('先前的提交已成功，本次未生效，请查看最新状态')).toBeVisible()
  await expect(button(page, '变更安排')).toBeVisible()
})

test("two dispatchers who edit the same order do not overwrite each other's changes", async ({
  server,
  signInOnNewPhone,
}) => {
  await server.setTime(NOW)
  const [user, otherUser] = await Promise.all([
    signInOnNewPhone('scheduler', { now: NOW }),
    signInOnNewPhone('severalPlants', { now: NOW }),
  ])
  await otherUser.getByRole('button', { name: /湘湖混凝土有限公司$/ }).click()
  const [line, second] = await server.records<{ mixerID: string; code: string }>('mixingLines')
  const arranged = { arrangeTime: '2024-05-20T18:00:00+08:00', scheduledCa: 110, scheduledEcph: 30 }
  const order = { ...slab, ...arranged, pourWay: 'ptpw_self_dump', prdTaskMixer: [{ mixerID: line?.mixerID }] }
  await server.replace('orders', [{ ...order, state: 'pts_progressing' }])
  for (const page of [user, otherUser]) {
    await page.getByText('生产计划', { exact: true }).click()
    await page.getByRole('button').filter({ hasText: '3层梁板' }).click()
    await button(page, '变更安排').click()
  }

  await choose(otherUser, '安排开盘时间', '21:00')
  await confirm(otherUser)
  await expect(button(otherUser, '开盘')).toBeVisible()

  await server.change('orders', 'slab', { prdTaskMixer: [{ mixerID: second?.mixerID }] })

  await fill(user, '备注', '走南门')
  await confirm(user)
  await expect(user.getByText('订单已变更，请核对后再提交')).toBeVisible()
  await expect(user.getByText('2024-05-20 21:00（原2024-05-20 18:00）')).toBeVisible()
  await expect(user.getByText(`${second?.code}（原${line?.code}）`)).toBeVisible()
  await expect(field(user, '安排开盘时间').getByRole('button')).toHaveText('21:00')
  expect(await getRequestBodies(server, 'rearrange')).toHaveLength(1)
  await confirm(user)
  await expect(button(user, '开盘')).toBeVisible()
  expect((await getRequestBodies(server, 'rearrange'))[1]).toMatchObject({
    arrangeTime: '2024-05-20T21:00:00+08:00',
    remark: '走南门',
  })

  // If another user has started the supply in the meantime, the order is not cancelled.
  await pickFromMenu(user, '取消订单')
  await choose(user, '责任方', '施工方')
  await field(user, '取消原因').getByRole('button').click()
  await user.getByRole('dialog').getByRole('button').first().click()
  await button(otherUser, '开盘').click()
  await confirm(otherUser)
  await expect(otherUser.getByText('供应中').first()).toBeVisible()
  await confirm(user)
  await expect(user.getByText('状态已变更，请查看最新状态')).toBeVisible()
  await expect(user.getByText('供应中（原待开盘）')).toBeVisible()
  expect(await getRequestBodies(server, 'cancel')).toEqual([])
})

/** Opens the board with twenty sites of three trucks each. Sites with higher numbers have larger orders. */
async function openBoard(page: Page, server: Server, signIn: (role: 'scheduler') => Promise<void>): Promise<void> {
  const sites = Array.from({ length: 20 }, (_, index) => ({
    ...slab,
    taskID: `site ${index}`,
    taskNo: `D${index}`,
    state: index % 5 ? 'pts_opening' : 'pts_suspending',
    constructionSite: `${index}号工地`,
    createTime: new Date(Date.parse(NOW) - index * 60_000).toISOString(),
    reportCa: 100 + index,
    statisticsCa: 10,
  }))
  const states = ['ptds_producing', 'ptds_delivering', 'ptds_unloading']
  const trucks = sites.flatMap(({ taskID }, site) =>
    states.map((state, index) => ({
      taskDetailID: `${site} ${index}`,
      taskID,
      state,
      carNo: `${site * 3 + index}`,
      createTime: NOW,
    })),
  )
  await server.replace('orders', sites)
  await server.replace('waybills', trucks)
  await signIn('scheduler')
  await page.getByText('生产调度', { exact: true }).click()
}

test('the board of running orders applies settings immediately, and keeps its scroll position when it reloads', async ({
  page,
  server,
  signIn,
}) => {
  await page.clock.install({ time: NOW })
  await openBoard(page, server, signIn)
  const orders = page.locator('.kro-diagram-order-info')
  await expect(orders).toHaveCount(20)
  await expect(orders.first()).toContainText('0号工地')
  await expect(orders.filter({ hasText: '暂停中' })).toHaveCount(4)

  await server.fail({ path: '/bills/api/v1/prd-task', blocked: true })
  await pickFromMenu(page, '设置')
  await button(page, '暂停中').click()
  await button(page, '待发方量').click()
  await confirm(page)
  await expect(orders.first()).toContainText('15号工地')
  await expect(orders).toHaveCount(4)
  await server.clearFaultsAfterUse()

  await pickFromMenu(page, '设置')
  await button(page, '重置').click()
  await confirm(page)
  await expect(orders).toHaveCount(20)
  const site = orders.filter({ hasText: '12号工地' })
  await site.scrollIntoViewIfNeeded()
  const position = await site.boundingBox()
  await server.change('orders', 'site 12', { statisticsCa: 55 })
  await page.clock.runFor(31_000)
  await expect(site).toContainText('55/112')
  expect(await site.boundingBox()).toEqual(position)
})
