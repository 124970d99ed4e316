import type { Page } from '@playwright/test'
import { demoMobileNo } from '../devserver/accounts'
import type { Order, PipeTask, PumpTask, Waybill } from '../devserver/world/plantTypes'
import type { User } from '../devserver/world/types'
import { button } from './fields'
import { expect, openApp, pullDown, tapTwice, test, type Server } from './fixtures'

const card = (page: Page, number: string) => page.getByRole('button').filter({ hasText: number })
const getRequests = async (server: Server, path: string, method: string) =>
  (await server.requests()).filter((request) => request.path.includes(path) && request.method === method)

/**
 * Finds an order with trucks on their way and clears its two pump assignments. Adds a second pumpman with the same name
 * as the demo pumpman.
 */
async function preparePour(server: Server): Promise<{ order: Order; pumpman: User; otherPumpman: User }> {
  const [orders, waybills] = [await server.records<Order>('orders'), await server.records<Waybill>('waybills')]
  const order = orders.find(
    ({ taskID, state, carQuantity }) =>
      state === 'pts_opening' &&
      carQuantity === 2 &&
      waybills.some((waybill) => waybill.taskID === taskID && waybill.state === 'ptds_delivering'),
  )
  const users = await server.records<User>('users')
  const pumpman = users.find(({ mobileNo }) => mobileNo === demoMobileNo('pump'))
  if (!order || !pumpman) throw new Error('no order has trucks on their way')
  const otherPumpman = { ...pumpman, id: 'namesake', mobileNo: '13700009999' }
  await server.add('users', otherPumpman)

  const rows = order.prdTaskPumpDetail?.map((row) => ({
    ...row,
    pumpCar: { sid: '', code: '' },
    driverUser: { sid: '', name: '' },
    prdPumpTask: { sid: row.prdPumpTask?.sid, prdPumpTaskPumpman: [] },
  }))
  await server.change('orders', order.taskID, { pumpScheduledState: '', prdTaskPumpDetail: rows })
  for (const { taskID, pumpTaskID } of await server.records<PumpTask>('pumpTasks')) {
    if (taskID === order.taskID) await server.change('pumpTasks', pumpTaskID, { state: 'ppts_scheduling' })
  }
  return { order, pumpman, otherPumpman }
}

test('pump tasks are sent out once both pumps are saved, and a pumpman can complete one', async ({
  page,
  server,
  signIn,
}) => {
  const { order, pumpman, otherPumpman } = await preparePour(server)
  await signIn('pump')
  await page.getByRole('navigation').getByRole('button', { name: '泵送派单' }).click()
  await page.getByPlaceholder('泵送订单编号').fill(order.taskNo)
  await expect(page.getByRole('article')).toHaveCount(1)
  await expect(page.getByRole('article')).toContainText('安排中')
  // The contract may restrict the choice of pumps. If it fails to load, only the lists of pumps show an error.
  const contract = '/bills/api/v1/sal-contract/'
  await server.fail({ path: contract, status: 500 })
  await page.getByRole('article').click()

  const field = (pump: number, name: string) =>
    page.locator('section').nth(pump).getByRole('group', { name }).getByRole('button')
  await field(0, '泵车').click()
  await expect(page.getByText('加载失败')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toBeHidden()
  await server.clearFaultsAfterUse()
  // The other pump's field loads the cars for both.
  await field(1, '泵车').click()
  await expect(button(page, '泵车1')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toBeHidden()
  await field(0, '泵车').click()
  await expect(button(page, '泵车1')).toBeVisible()
  await expect(page.getByText('加载失败')).toBeHidden()
  await button(page, '泵车1').click()
  await expect(field(0, '泵工')).toContainText('吴永刚 (0008)')
  await field(1, '泵车').click()
  await expect(page.getByRole('dialog').getByRole('button', { name: '泵车1' })).toBeDisabled()
  await button(page, '泵车2').click()
  await field(1, '泵工').click()
  await expect(page.getByText(/^绑定泵工:/)).toBeVisible()
  await button(page, '吴永刚 (9999)').click()
  await button(page, '确定').click()

  await server.fail({ path: '/ibase/api/v1/prd-task/pumps', status: 400, message: '泵车已停用', times: 1 })
  await button(page, '确认').click()
  await expect(page.getByText('泵车已停用')).toBeVisible()
  await expect(button(page, '确认')).toBeEnabled()
  expect(await getRequests(server, '/prd-pump-task-batch-apply', 'PUT')).toEqual([])
  await expect(page.getByText('安排成功')).toBeHidden()

  await button(page, '确认').click()
  await expect(page.getByText('安排成功')).toBeVisible()
  await expect(page.getByRole('article')).toContainText('已安排')
  expect(await getRequests(server, '/prd-pump-task-batch-apply', 'PUT')).toHaveLength(1)
  // The first two requests belong to the failed attempt.
  const saveRequests = (await getRequests(server, '/prd-task/pumps', 'POST')).slice(2).map(({ body }) => body)
  expect(saveRequests).toMatchObject([{ pumpCarSid: 'pump01' }, { pumpCarSid: 'pump02' }])
  expect(saveRequests[0]?.pumpmanSids).toContain(pumpman.id)
  expect(saveRequests[1]?.pumpmanSids).toContain(otherPumpman.id)
  expect(saveRequests[1]?.pumpmanSids).not.toContain(pumpman.id)

  await page.goto('/#/pumptasklist')
  await expect(card(page, order.taskNo)).toContainText('新任务')
  await card(page, order.taskNo).click()
  // The office withdraws the task and then assigns it again.
  const task = { taskID: order.taskID, pumpCarNo: '泵车1' }
  await server.changeOne('pumpTasks', task, { state: 'ppts_scheduling' })
  await pullDown(page)
  await expect(button(page, '泵送就绪')).toBeHidden()
  await expect(page.getByText('泵车1')).toBeVisible()
  await server.changeOne('pumpTasks', task, { state: 'ppts_new', arrangeTime: '2026-05-21T08:00:00+08:00' })
  await pullDown(page)
  // The task is planned for tomorrow.
  await button(page, '泵送就绪').click()
  await expect(page.getByText(/计划时间为2026-05-21 08:00，确认泵送就绪？$/)).toBeVisible()
  await button(page, '否').click()
  expect(await getRequests(server, '/prd-pump-task-start', 'PUT')).toEqual([])
  await button(page, '泵送就绪').click()
  await button(page, '是').click()
  await expect(card(page, order.taskNo)).toContainText('工作中')
  await card(page, order.taskNo).click()
  await expect(page.getByText(/^第\d+车/).first()).toBeVisible()
  await button(page, '完成任务').click()
  await button(page, '否').click()
  expect(await getRequests(server, '/prd-pump-task-complete', 'PUT')).toEqual([])
  await button(page, '完成任务').click()
  await button(page, '是').click()
  await expect(card(page, order.taskNo)).toContainText('已完成')
})

test('two users can each assign a pump to the same order', async ({ server, signInOnNewPhone }) => {
  const { order } = await preparePour(server)
  const [user, otherUser] = await Promise.all([signInOnNewPhone('pump'), signInOnNewPhone('scheduler')])
  const getOrder = async () => (await server.records<Order>('orders')).find(({ taskID }) => taskID === order.taskID)
  const pump = (page: Page, index: number) =>
    page.locator('section').nth(index).getByRole('group', { name: '泵车' }).getByRole('button')
  for (const page of [user, otherUser]) {
    await page.getByRole('navigation').getByRole('button', { name: '泵送派单' }).click()
    await page.getByPlaceholder('泵送订单编号').fill(order.taskNo)
    await expect(page.getByRole('article')).toHaveCount(1)
    await page.getByRole('article').click()
    await expect(pump(page, 1)).toBeVisible()
  }
  const assign = async (page: Page, index: number, car: string) => {
    await pump(page, index).click()
    await button(page, car).click()
    await button(page, '确认').click()
  }
  await assign(user, 0, '泵车1')
  await expect(user.getByText('安排成功')).toBeVisible()
  // A pump that has just been assigned cannot be assigned again.
  await assign(otherUser, 1, '泵车1')
  await expect(otherUser.getByText('安排已变更，请核对后再提交')).toBeVisible()
  await expect(pump(otherUser, 0)).toHaveText('泵车1')
  // If another user has assigned a different pump meanwhile, the user is told, and the form keeps their own choice.
  const [first, second] = (await getOrder())?.prdTaskPumpDetail ?? []
  const rows = [first, { ...second, pumpCar: { sid: 'pump03', code: '泵车3' } }]
  await server.change('orders', order.taskID, { prdTaskPumpDetail: rows })
  await otherUser.reload()
  await expect(otherUser.getByText('安排已变更，请核对后再提交')).toBeVisible()
  await expect(pump(otherUser, 1)).toHaveText('泵车1')
  await assign(otherUser, 1, '泵车2')
  await expect(otherUser.getByText('安排成功')).toBeVisible()
  expect((await getOrder())?.prdTaskPumpDetail?.map(({ pumpCar }) => pumpCar?.code)).toEqual(['泵车1', '泵车2'])

  // The assignment is not saved if the order has changed since it was shown, or has been cancelled.
  await user.getByRole('article').click()
  await expect(pump(user, 1)).toHaveText('泵车2')
  const saveRequests = (await getRequests(server, '/prd-task/pumps', 'POST')).length
  await server.change('orders', order.taskID, { pumpHeight: 80 })
  await button(user, '确认').click()
  await expect(user.getByText('安排已变更，请核对后再提交')).toBeVisible()
  await expect(user.getByText(`80米（原${order.pumpHeight}米）`)).toBeInViewport()
  await server.change('orders', order.taskID, { state: 'pts_cancelled' })
  await button(user, '确认').click()
  await expect(user.getByText('状态已变更，请查看最新状态')).toBeVisible()
  await expect(user).toHaveURL(/#\/pumpschedule$/)
  expect(await getRequests(server, '/prd-task/pumps', 'POST')).toHaveLength(saveRequests)
})

test('a pipeman reports the measurements of pipes laid in advance, and completes a task on site', async ({
  page,
  server,
  signIn,
}) => {
  const tasks = (await server.records<PipeTask>('pipeTasks')).filter(({ state }) => state === 'ppts_new')
  const [inAdvance, onSite] = ['pptt_previous', 'pptt_during'].map((type) => tasks.find((task) => task.type === type))
  const [first, second] = [inAdvance?.pipeTaskNo ?? '', onSite?.pipeTaskNo ?? '']
  await signIn('pipe')
  await page.getByRole('navigation').getByRole('button', { name: '接管任务' }).click()

  // If the task fails to load, it cannot be confirmed.
  await card(page, first).click()
  await expect(button(page, '接管完成')).toBeVisible()
  await server.fail({ path: '/ibase/api/v1/prd-pipe-task/', status: 400, message: 'not found', times: 1 })
  await button(page, '接管完成').click()
  await expect(page.getByRole('alert')).toContainText('not found')
  await expect(page.getByText('信息加载失败')).toHaveCount(1)
  await expect(button(page, '确认')).toBeHidden()
  await button(page, '返回').click()
  await button(page, '接管完成').click()

  const field = (name: string) => page.getByRole('group', { name })
  const replaced = page.getByText('您填写的数值已替换为计划值，请核对后再提交')
  await pullDown(page)
  await expect(page.getByText('加载完成')).toBeVisible()
  await expect(replaced).toBeHidden()
  await expect(page.getByText('加载完成')).toBeHidden()
  await field('实际接管高度').getByRole('textbox').fill('')
  await button(page, '确认').click()
  await expect(page.getByText('信息填写有误')).toBeVisible()
  await pullDown(page)
  await expect(replaced).toBeVisible()
  await expect(field('实际接管高度').getByRole('textbox')).toHaveValue(String(inAdvance?.pumpHeight))
  await field('实际接管高度').getByRole('textbox').fill('28.5')
  await field('实际弯管数量').getByRole('textbox').fill('1')
  await field('实际弯管数量').getByRole('button', { name: '减少' }).click()
  await field('实际弯管数量').getByRole('button', { name: '减少' }).click()
  await button(page, '确认').click()
  await expect(page.locator('[aria-current=step]')).toHaveText('已完成')
  const [completion] = await getRequests(server, '/prd-pipe-task-complete', 'PUT')
  expect(completion?.body).toEqual({ pumpHeight: 28.5, pumpLength: 50, pumpElbowCount: 0 })
  // Opening the form again reports that the task is already done.
  await page.goto('/#/pipeconfirm')
  await expect(page.getByText('状态已变更，请查看最新状态')).toBeVisible()
  await expect(page.locator('[aria-current=step]')).toHaveText('已完成')

  await button(page, '返回').click()
  await expect(card(page, first)).toContainText('已完成')
  await card(page, second).click()
  await expect(button(page, '开始任务')).toBeVisible()
  // The task counts as started even if it fails to reload.
  await server.fail({ path: '/ibase/api/v1/prd-pipe-task-start', delay: 1000, times: 1 })
  const startRequest = page.waitForRequest((request) => request.method() === 'PUT')
  await button(page, '开始任务').click()
  await startRequest
  await server.fail({ path: '/ibase/api/v1/prd-pipe-task/', method: 'GET', message: 'out of order' })
  await expect(card(page, second)).toContainText('工作中')
  await expect(page.getByText('out of order')).toBeHidden()
  await server.clearFaultsAfterUse()
  await card(page, second).click()
  await server.fail({ path: '/ibase/api/v1/prd-pipe-task-complete', message: 'out of order', times: 1 })
  await button(page, '完成任务').click()
  await expect(page.getByRole('alert')).toContainText('out of order')
  // The next attempt removes the error message after 1.5 seconds. Otherwise, it would stay for three.
  await button(page, '完成任务').click()
  await expect(card(page, second)).toContainText('已完成')
  await expect(page.getByRole('alert')).toHaveCount(0, { timeout: 2000 })
})

const NOW = '2020-05-20T14:30:00+08:00'
const slab = { taskID: 'slab', contractID: 'garden', projectName: '湖滨花园二期' }

/** Returns a pump task that is in progress and was created some minutes ago. */
const pumpTask = (number: number, pumpman: User | undefined, minutes: number) => ({
  ...slab,
  pumpTaskID: `task ${number}`,
  pumpTaskNo: `PUMP${number}`,
  pumpCarID: `pump ${number}`,
  pumpCarNo: `泵车${number}`,
  createTime: new Date(Date.parse(NOW) - minutes * 60_000).toISOString(),
  state: 'ppts_executing',
  scheduledCa: 60,
  pumpmans: [{ pumpmanID: pumpman?.id, pumpmanName: pumpman?.name }],
  pumpCarOnDutyPumpmanID: pumpman?.id,
})

test('a pumpman completes the task named in the dialog, and can go on duty only at the site', async ({
  page,
  server,
  signIn,
}) => {
  await page.clock.install({ time: NOW })
  await server.setTime(NOW)
  const prdTaskGeofence = { center: [120.25, 30.18], radius: 100 }
  await server.replace('orders', [{ ...slab, state: 'pts_opening', prdTaskGeofence }])
  const users = await server.records<User>('users')
  const pumpman = users.find(({ mobileNo }) => mobileNo === demoMobileNo('pump'))
  await server.replace('pumpTasks', [pumpTask(1, pumpman, 20), pumpTask(2, pumpman, 30)])
  for (const number of [1, 2, 3]) {
    await server.add('cars', { carID: `pump ${number}`, code: `泵车${number}`, species: 'scsp_fixed_pump' })
  }
  await server.change('configs', 'app-pumpman-on-duty-in-site', { value: true })
  await openApp(page, '/?phone=android&position=120.2,30.1')
  await signIn('pump')

  const slide = (number: string) => page.locator('.van-swipe-item').filter({ hasText: number })
  await expect(page.getByText('共2个')).toBeVisible()
  await page.locator('.scroll-container').getByRole('button', { name: '第2页' }).click()
  await expect(slide('PUMP2')).toBeInViewport()
  await slide('PUMP2').getByRole('button', { name: '完成任务' }).click()
  await expect(page.getByText('泵车2 PUMP2确认完成任务？')).toBeVisible()

  // Another task arrives while the dialog is open.
  await server.add('pumpTasks', pumpTask(3, pumpman, 0))
  await page.clock.fastForward(61_000)
  await expect(page.getByText('共3个')).toBeAttached()
  await button(page, '是').click()
  await expect(page.getByText('共2个')).toBeVisible()
  const completedTasks = (await server.records<{ pumpTaskNo: string; state: string }>('pumpTasks')).filter(
    ({ state }) => state === 'ppts_done',
  )
  expect(completedTasks.map(({ pumpTaskNo }) => pumpTaskNo)).toEqual(['PUMP2'])

  await expect(slide('PUMP3')).toBeInViewport()
  const taskButton = (name: string) => slide('PUMP3').getByRole('button', { name, exact: true })
  await taskButton('休班').click()
  // If another pumpman has gone on duty meanwhile, they stay on duty.
  await server.change('pumpTasks', 'task 3', { pumpCarOnDutyPumpmanID: 'colleague' })
  await button(page, '是').click()
  await expect(page.getByText('已变更，请核对后再提交')).toBeVisible()
  await expect(taskButton('休班')).toBeDisabled()
  await taskButton('当班').click()
  await button(page, '是').click()
  await expect(page.getByText('您当前不在工地，无法当班！')).toBeVisible()
  await page.evaluate(() => {
    if (window.__phone__) window.__phone__.state.position = { longitude: 120.25, latitude: 30.18, accuracy: 10 }
  })
  await taskButton('当班').click()
  await button(page, '是').click()
  await expect(taskButton('休班')).toBeEnabled()
})

test('a double tap opens only the list and not a record in it, and does not confirm a dialog', async ({
  page,
  signIn,
}) => {
  const task = page.locator('.row[role=button]').first()
  await signIn('pump')
  await button(page, '泵送任务').click()
  await expect(task).toBeVisible()
  await button(page, '返回').click()

  await tapTwice(button(page, '休班').first())
  await button(page, '否').click()
  await tapTwice(button(page, '泵送任务').first())
  // Long enough for a record to open.
  await page.waitForTimeout(500)
  await expect(task).toBeVisible()
  await expect(page).toHaveURL(/#\/pumptasklist$/)
})
