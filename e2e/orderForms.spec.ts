import type { Locator, Page } from '@playwright/test'
import { demoMobileNo } from '../devserver/accounts'
import { pathOf } from '../devserver/app'
import type { RouteName } from '../src/config/routeNames'
import { button, choose, field, fill } from './fields'
import { expect, simulateReconnect, test, type Server } from './fixtures'

const NOW = '2024-05-20T10:00:00+08:00'
const after = (seconds: number) => new Date(Date.parse(NOW) + seconds * 1000)

const order = {
  taskID: 'slab',
  taskNo: 'D240520-001',
  contractID: 'garden',
  projectName: '湖滨花园二期',
  constructionSite: '3层梁板',
  pourWay: 'ptpw_self_dump',
  strengthNo: 'C30',
  createTime: NOW,
  estimatedTime: '2024-05-22T06:00:00+08:00',
  etCustomerEnd: '2024-05-22T12:00:00+08:00',
  estimatedVolume: 120,
  targetVolume: 35,
  etSchedulerBegin: '2024-05-22T06:00:00+08:00',
  etSchedulerEnd: '2024-05-22T12:00:00+08:00',
  ecaScheduler: 120,
  ecphScheduler: 35,
  scheduledCa: 120,
  scheduledEcph: 40,
}

/** Gives the customer a single order, and opens its page and then another screen, usually a form. */
async function openForm(
  page: Page,
  server: Server,
  signIn: (role: 'customer') => Promise<void>,
  state: string,
  route: RouteName,
): Promise<void> {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  const users = await server.records<{ id: string; name: string; mobileNo: string }>('users')
  const customer = users.find(({ mobileNo }) => mobileNo === demoMobileNo('customer'))
  const contact = { contactID: customer?.id, name: customer?.name, mobileNo: customer?.mobileNo }
  const { contractID, projectName } = order
  const people = { constructionManager: [contact], constructionMember: [], salesman: [] }
  await server.replace('projects', [{ contractID, projectName, projectShortName: '湖滨花园', ...people }])
  await server.replace('orders', [{ ...order, state }])
  await server.replace('messages', [])
  await signIn('customer')
  await page.getByRole('navigation').getByRole('button', { name: '订单' }).click()
  await page.getByRole('button').filter({ hasText: '3层梁板' }).click()
  await expect(page).not.toHaveURL(/orderlist/)
  await openScreen(page, route)
}

async function openScreen(page: Page, route: RouteName): Promise<void> {
  await page.evaluate((name) => (location.hash = `#/${name}`), route)
}

async function getRequestBodies(server: Server, path: string): Promise<(Record<string, unknown> | undefined)[]> {
  const requests = await server.requests()
  return requests
    .filter((request) => request.method === 'POST' && request.path.startsWith(path))
    .map(({ body }) => body)
}

test('a change to a planned order can be requested once in ten minutes, or again after it is withdrawn', async ({
  page,
  server,
  signIn,
}) => {
  await openForm(page, server, signIn, 'pts_progressing', 'alterorder')
  await expect(field(page, '预约开盘日期')).toContainText('2024-05-22')
  await button(page, '提交变更申请').click()
  await expect(page.getByText('填写信息与原订单相同, 没有变更数据')).toBeVisible()

  // A change may add at most 100 cubic metres.
  await fill(page, '预约供货方量', '500')
  await expect(field(page, '预约供货方量').getByRole('textbox')).toHaveValue('220.00')
  await button(page, '提交变更申请').click()
  await expect(page.getByText('订单变更申请发送成功')).toBeVisible()
  const [changeRequest] = await getRequestBodies(server, '/api/v1/prd-task/changes')
  expect(changeRequest).toMatchObject({ taskID: 'slab', remark: '工地未准备好', changes: '{"ca":"220.00"}' })

  await page.clock.setFixedTime(after(40))
  await server.fail({ path: '/user/api/v1/config', lost: true })
  await openScreen(page, 'alterorder')
  await expect(button(page, '重试')).toBeVisible()
  await server.clearFaultsAfterUse()
  await simulateReconnect(page)
  await fill(page, '预约供货方量', '100')
  await button(page, '提交变更申请').click()
  await expect(page.getByText('10分钟内只能回报1次(还剩9分钟)')).toBeVisible()

  await openScreen(page, 'alterhistory')
  await button(page, '撤回变更').click()
  await button(page, '是').click()
  await expect(page.getByText('订单变更撤回成功')).toBeVisible()
  await expect(page.getByText('已撤回')).toBeVisible()
  await openScreen(page, 'alterorder')
  await fill(page, '预约供货方量', '100')
  await button(page, '提交变更申请').click()
  await expect(page.getByText('订单变更申请发送成功')).toBeVisible()
})

test('a requested time that has passed meanwhile moves to the next day before the change is sent', async ({
  page,
  server,
  signIn,
}) => {
  await openForm(page, server, signIn, 'pts_progressing', 'alterorder')
  await choose(page, '预约开盘时段', '下午')
  await page.clock.setFixedTime('2024-05-22T19:00:00+08:00')
  await button(page, '提交变更申请').click()
  await expect(page.getByText('预约时间必须是未来时间，系统已自动为您调整到第二天')).toBeVisible()
  await expect(field(page, '预约开盘日期')).toContainText('2024-05-23')
  expect(await getRequestBodies(server, '/api/v1/prd-task/changes')).toEqual([])

  await button(page, '提交变更申请').click()
  await expect(page.getByText('订单变更申请发送成功')).toBeVisible()
  const [changeRequest] = await getRequestBodies(server, '/api/v1/prd-task/changes')
  expect(changeRequest?.changes).toContain('2024-05-23T12:00:00')
})

test('changing the time of a pumped order requires a confirmation, and declining it sends nothing', async ({
  page,
  server,
  signIn,
}) => {
  await openForm(page, server, signIn, 'pts_progressing', 'orderinfo')
  await server.change('orders', 'slab', { pourWay: 'ptpw_pumping' })
  await openScreen(page, 'alterorder')
  const question = page.getByRole('dialog').filter({ hasText: '泵送订单变更预约时间后需要重新计划，是否继续?' })
  await choose(page, '预约开盘时段', '下午')
  for (const choice of ['否', '是']) {
    await button(page, '提交变更申请').click()
    await question.getByRole('button', { name: choice, exact: true }).click()
    await expect(question).toBeHidden()
  }
  await expect(page.getByText('订单变更申请发送成功')).toBeVisible()
  expect(await getRequestBodies(server, '/api/v1/prd-task/changes')).toHaveLength(1)
})

test('a change request that comes too late returns to the order page', async ({ page, server, signIn }) => {
  await openForm(page, server, signIn, 'pts_progressing', 'alterorder')
  await fill(page, '预约供货方量', '100')
  await server.change('orders', 'slab', { state: 'pts_opening' })
  await button(page, '提交变更申请').click()
  await expect(page.getByText('状态已变更，请查看最新状态')).toBeVisible()
  await expect(page).toHaveURL(/orderinfo$/)
  await expect(button(page, '报方')).toBeVisible()
})

test('a cancellation that is refused or fails keeps the input of the form', async ({ page, server, signIn }) => {
  await openForm(page, server, signIn, 'pts_signing', 'ordercancelreason')
  await button(page, '提交').click()
  await expect(page.getByText('订单取消原因不能为空')).toBeVisible()
  await fill(page, '其他原因', '改期')

  await server.fail({ path: '/ibase/api/v1/prd-task/actions/customer-cancel/', message: 'order state error', times: 1 })
  await button(page, '提交').click()
  await expect(page.getByText('订单当前状态不允许取消')).toBeVisible()
  await expect(field(page, '其他原因').getByRole('textbox')).toHaveValue('改期')
  await server.fail({ path: '/ibase/api/v1/prd-task/actions/customer-cancel/', lost: true })
  await button(page, '提交').click()
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await expect(field(page, '其他原因').getByRole('textbox')).toHaveValue('改期')
  await server.clearFaultsAfterUse()
  await button(page, '提交').click()
  await expect(page.getByText('订单中止成功')).toBeVisible()
  expect((await getRequestBodies(server, '/api/v1/prd-task/actions/customer-cancel/')).at(-1)?.cancelReason).toBe(
    '改期',
  )
})

test('a volume report is not sent if the user edits it while the order is being checked', async ({
  page,
  server,
  signIn,
}) => {
  await openForm(page, server, signIn, 'pts_opening', 'amountreport')
  const volume = field(page, '方量追加').getByRole('textbox')
  const isSent = async () => (await getRequestBodies(server, '/api/v1/prd-task-msg')).length > 0
  await fill(page, '方量追加', '20')
  await server.fail({ path: pathOf('PRD_TASK_QUERY_URL'), blocked: true })
  await button(page, '提交回报申请').click()
  await server.waitForFaults()
  // The user edits the volume while the order reloads, and is still typing when the response arrives.
  await volume.fill('15')
  await server.clearFaultsAfterUse()
  await expect(page.getByText('订单没有提交，请核对填写内容')).toBeVisible()
  await expect(volume).toBeFocused()
  expect(await isSent()).toBe(false)
  await volume.fill('150')
  await volume.blur()
  await button(page, '提交回报申请').click()
  await expect.poll(isSent).toBe(true)
  expect((await getRequestBodies(server, '/api/v1/prd-task-msg'))[0]?.body).toContain('150方')
})

test('a volume report shows what has changed in the order, and is sent only once if its response is lost', async ({
  page,
  server,
  signIn,
}) => {
  await openForm(page, server, signIn, 'pts_opening', 'amountreport')
  await fill(page, '方量追加', '20')
  await server.change('orders', 'slab', { reportCa: 777 })
  await button(page, '提交回报申请').click()
  await expect(page.getByText('订单已变更，请核对后再提交')).toBeVisible()
  await expect(page.getByText('777方（原–）')).toBeVisible()
  await expect(page.getByText('新累计报方为797方')).toBeVisible()
  await server.fail({ path: pathOf('PRD_TASK_MSG_URL'), writesOnly: true, status: 504, processed: true, times: 1 })
  await button(page, '提交回报申请').click()
  await expect(page.getByText('方量回报成功')).toBeVisible()
  expect(await getRequestBodies(server, '/api/v1/prd-task-msg')).toHaveLength(1)
})

test('the site confirms the opening with a photo, and first sees that the plant has rescheduled it', async ({
  page,
  server,
  signIn,
}) => {
  await openForm(page, server, signIn, 'pts_proportioning', 'appointment')
  await expect(field(page, '供货速度').getByRole('textbox')).toHaveValue('40')
  await field(page, '供货速度').getByRole('textbox').fill('')
  await expect(page.getByText('供货速度为–方/小时')).toBeVisible()
  await fill(page, '供货速度', '40')
  await fill(page, '方量回报', '12.346')
  await addPhoto(page)
  // The plant reschedules the opening while the photo uploads.
  await server.fail({ path: '/base/api/v1/fs/upload', blocked: true })
  await button(page, '确认消息').click()
  await server.waitForFaults()
  await server.change('orders', 'slab', { arrangeTime: '2024-05-22T20:00:00+08:00', priority: 3 })
  await server.clearFaultsAfterUse()
  await expect(page.getByText('订单已变更，请核对后再提交')).toBeVisible()
  await expect(page.getByText('2024-05-22 20:00').first()).toBeVisible()
  await expect(page.getByText('优先级')).toBeHidden()
  // The mix design is ready by now, which does not affect the confirmation.
  await server.change('orders', 'slab', { state: 'pts_progressing' })
  await button(page, '确认消息').click()
  await expect(page.getByText('消息已确认')).toBeVisible()
  const [confirmation, ...more] = await getRequestBodies(server, '/api/v1/prd-task/actions/submitconfirmation/slab')
  expect(more).toEqual([])
  expect(confirmation).toMatchObject({ type: 'ptcdt_construction', attachments: [{ type: 'image' }] })
  expect(JSON.parse(String(confirmation?.params))).toMatchObject({
    stageConstructionCubic: 12.35,
    estimatedConstructionSpeed: 40,
  })
})

test('a site can confirm the opening even if other requests fail, and only until the supply has started', async ({
  page,
  server,
  signIn,
}) => {
  await openForm(page, server, signIn, 'pts_progressing', 'messagebox')
  const [customer] = (await server.records<{ id: string; mobileNo: string }>('users')).filter(
    ({ mobileNo }) => mobileNo === demoMobileNo('customer'),
  )
  const message = { category: 'ptmcr_message', type: 'confirm_open_constructionunit', state: 'ptms_new' }
  const askForConfirmation = (taskMsgID: string) =>
    server.add('messages', { ...message, taskMsgID, taskID: 'slab', receiverID: customer?.id, createTime: NOW })
  await askForConfirmation('first')
  await page.reload()
  await page.getByRole('navigation').getByRole('button', { name: '消息' }).click()
  await server.fail({ path: `${pathOf('PRD_TASK_QUERY_URL')}/slab`, message: 'out of order' })
  await server.fail({ path: '/bills/api/v1/prd-task-msg/first', message: 'out of order' })
  await button(page, '开盘确认').click()
  await button(page, '确认消息').click()
  await expect(page).toHaveURL(/messagebox$/)
  await expect(page.getByText('消息已确认')).toBeVisible()
  await expect(page.getByRole('article')).toContainText('已阅')
  await server.clearFaultsAfterUse()

  await server.replace('messages', [])
  await askForConfirmation('second')
  await page.reload()
  await page.getByRole('navigation').getByRole('button', { name: '消息' }).click()
  await server.fail({ path: `${pathOf('PRD_TASK_QUERY_URL')}/slab`, blocked: true })
  await button(page, '开盘确认').click()
  await server.waitForFaults()
  // The user cannot confirm an order that has not loaded yet.
  await expect(page.getByText('加载中......')).toBeVisible()
  await expect(button(page, '确认消息')).toBeHidden()
  await server.clearFaultsAfterUse()
  await expect(field(page, '供货速度').getByRole('textbox')).toHaveValue('40')
  // An order that the user has already seen can be confirmed while it reloads.
  await button(page, '返回').click()
  await server.fail({ path: `${pathOf('PRD_TASK_QUERY_URL')}/slab`, blocked: true })
  await button(page, '开盘确认').click()
  await server.waitForFaults()
  await expect(button(page, '确认消息')).toBeVisible()
  const response = page.waitForResponse(`**${pathOf('PRD_TASK_QUERY_URL')}/slab`)
  await server.clearFaultsAfterUse()
  await response
  await server.change('orders', 'slab', { state: 'pts_opening' })
  await button(page, '确认消息').click()
  await expect(page.getByText('状态已变更，请查看最新状态')).toBeVisible()
  await expect(page).toHaveURL(/messagebox$/)
})

test('a problem with an order is reported with photos, and the same report cannot be sent twice', async ({
  page,
  server,
  signIn,
}) => {
  await openForm(page, server, signIn, 'pts_opening', 'orderreport')
  await expect(page.getByText('D240520-001')).toBeVisible()
  await button(page, '暂停供应').click()
  await button(page, '1小时内').click()
  await button(page, '发送').click()
  await expect(page.getByText('以上未选, 其他说明不能为空')).toBeVisible()
  await button(page, '工地停工').click()
  await fill(page, '其他问题', '泵管堵塞')
  await addPhoto(page)
  // A proxy responds with its own HTML page and does not forward the request.
  await page.route(/prd-task-msg$/, (route) => route.fulfill({ contentType: 'text/html', body: '<html />' }), {
    times: 1,
  })
  await button(page, '发送').click()
  await expect(page.getByText('未能解析的错误')).toBeVisible()
  await button(page, '发送').click()
  await expect(page.getByText('消息发送成功')).toBeVisible()
  const [report] = await getRequestBodies(server, '/api/v1/prd-task-msg')
  expect(report).toMatchObject({
    taskID: 'slab',
    type: 'report_apply_pause',
    body: '工地停工,泵管堵塞, 请求暂停供应。 预计处理时间: 1小时内。',
    attachments: [{ type: 'image' }],
  })

  await openScreen(page, 'orderreport')
  for (const choice of ['暂停供应', '1小时内', '工地停工']) await button(page, choice).click()
  await fill(page, '其他问题', '泵管堵塞')
  await button(page, '发送').click()
  await expect(page.getByText('与上一条回报内容重复')).toBeVisible()

  await fill(page, '其他问题', '工人受伤')
  await addPhoto(page)
  await server.fail({ path: '/base/api/v1/fs/upload', lost: true, times: 2 })
  await button(page, '发送').click()
  await expect(page.getByText('消息发送成功，但附件未能上传，可重新发送')).toBeVisible()
  await button(page, '确认').click()
  await button(page, '发送').click()
  await expect(page).not.toHaveURL(/orderreport|networkerror/)
  const [, ...attempts] = await getRequestBodies(server, '/api/v1/prd-task-msg')
  expect(attempts).toMatchObject([{ attachments: [] }, { attachments: [{ type: 'image' }] }])
})

async function addPhoto(page: Page): Promise<void> {
  const buffer = await page.screenshot()
  await page.locator('input[type=file]').setInputFiles({ name: 'site.png', mimeType: 'image/png', buffer })
  await expect(button(page, '查看图片')).toBeVisible()
}

test('if the opening is rescheduled during a retry, it is not confirmed until the user has seen the new time', async ({
  page,
  server,
  signIn,
}) => {
  await openForm(page, server, signIn, 'pts_proportioning', 'appointment')
  await addPhoto(page)
  await server.fail({ path: '/bills/api/v1/prd-task/slab', status: 504, times: 2 })
  await button(page, '确认消息').click()
  await server.waitForFaults()
  await expect(button(page, '确认消息')).toBeEnabled()

  await server.fail({ path: '/base/api/v1/fs/upload', blocked: true })
  await button(page, '确认消息').click()
  await server.waitForFaults()
  await server.change('orders', 'slab', { arrangeTime: '2024-05-22T20:00:00+08:00' })
  await simulateReconnect(page)
  // If the app reloaded the order at once, the reload would finish within this time.
  await page.waitForTimeout(500)
  await server.clearFaultsAfterUse()
  await expect(page.getByText('订单已变更，请核对后再提交')).toBeVisible()
  expect(await getRequestBodies(server, '/api/v1/prd-task/actions/submitconfirmation/slab')).toEqual([])
})

for (const hasTouch of [true, false])
  test.describe(hasTouch ? 'on a touch screen' : 'with a mouse', () => {
    test.use({ hasTouch })

    test('the first tap on a number, a search term or a suggested reason selects it, and the next one places the cursor', async ({
      page,
      server,
      signIn,
    }) => {
      const tap = (target: Locator) => (hasTouch ? target.tap() : target.click())
      const type = async (input: Locator, text: string) => {
        // A quick second tap would be a double tap, which selects a word.
        await page.waitForTimeout(500)
        await tap(input)
        await page.keyboard.type(text)
      }
      await openForm(page, server, signIn, 'pts_opening', 'amountreport')
      const volume = field(page, '方量追加').getByRole('textbox')
      await expect(volume).toHaveValue('10')
      await type(volume, '25')
      await expect(volume).toHaveValue('25')
      await type(volume, '1')
      await expect(volume).toHaveValue(/^(125|215|251)$/)
      await tap(field(page, '预计供货速度').getByText('预计供货速度', { exact: true }))
      await page.keyboard.type('60')
      await expect(field(page, '预计供货速度').getByRole('textbox')).toHaveValue('60')

      await server.change('orders', 'slab', { state: 'pts_progressing' })
      await openScreen(page, 'alterorder')
      const reason = field(page, '订单变更原因').getByRole('textbox')
      await expect(reason).toHaveValue('工地未准备好')
      await type(reason, '下雨')
      await expect(reason).toHaveValue('下雨')
      await reason.blur()
      await type(reason, '停工')
      await expect(reason).toHaveValue(/^(停工下雨|下停工雨|下雨停工)$/)

      await openScreen(page, 'orderlist')
      const keyword = page.getByRole('searchbox')
      await type(keyword, '花园')
      await type(keyword, '梁板')
      await expect(keyword).toHaveValue('梁板')
      await tap(button(page, '清除'))
      await page.keyboard.type('二期')
      await expect(keyword).toHaveValue('二期')
      await page.keyboard.press('Enter')
      await tap(keyword)
      await type(keyword, '楼')
      await expect(keyword).toHaveValue(/^(楼二期|二楼期|二期楼)$/)

      await openScreen(page, 'updatephone')
      const phoneNumber = page.getByLabel('新手机号')
      await phoneNumber.fill('1380000111')
      await phoneNumber.blur()
      await type(phoneNumber, '2')
      await expect(phoneNumber).toHaveValue(/^\d{11}$/)
    })
  })
