import type { Page } from '@playwright/test'
import { demoMobileNo } from '../devserver/accounts'
import { E2E_START_TIME } from '../devserver/world/clock'
import { button } from './fields'
import { expect, test, type Server } from './fixtures'

const NOW = Date.parse('2024-05-20T10:00:00+08:00')

const card = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title })
const tab = (page: Page, name: string) => page.getByRole('button', { name })
const openMessages = (page: Page) => page.getByRole('navigation').getByRole('button', { name: '消息' }).click()

/** Sends the customer twenty-five notices, most of them about one order. The newest twelve are unread. */
async function createMessages(page: Page, server: Server): Promise<void> {
  await page.clock.setFixedTime(NOW)
  await server.setTime(new Date(NOW).toISOString())
  const users = await server.records<{ id: string; mobileNo: string }>('users')
  const customerId = users.find(({ mobileNo }) => mobileNo === demoMobileNo('customer'))?.id
  const contact = { contactID: customerId, name: '顾建华', mobileNo: demoMobileNo('customer') }
  const project = { contractID: 'garden', projectName: '湖滨花园二期' }
  await server.replace('projects', [{ ...project, constructionManager: [contact], constructionMember: [] }])
  await server.replace('orders', [{ ...project, taskID: 'slab', taskNo: 'D1', state: 'pts_opening', createTime: NOW }])
  const notices = Array.from({ length: 25 }, (_, index) => ({
    taskMsgID: `m${index + 1}`,
    category: 'ptmcr_message',
    type: 'msg_common',
    title: `通知${String(index + 1).padStart(2, '0')}`,
    body: '请注意',
    state: index < 12 ? 'ptms_new' : 'ptms_processed',
    receiverID: customerId,
    // The second notice has no order. The one with the index 20 refers to its order only by ID.
    ...(index !== 1 && { ...project, taskID: 'slab', taskNo: index === 20 ? null : 'D1' }),
    createTime: new Date(NOW - index * 60_000).toISOString(),
  }))
  await server.replace('messages', notices)
}

test('messages can be marked as read one by one or all at once, and link to their order', async ({
  page,
  server,
  signIn,
}) => {
  await createMessages(page, server)
  await signIn('customer')
  await openMessages(page)
  await expect(tab(page, '系统消息')).toContainText('12')
  await expect(card(page, '通知01')).toContainText('湖滨花园二期')
  await card(page, '通知01').getByRole('button', { name: '消息确认' }).click()
  await expect(card(page, '通知01')).toContainText('已阅')
  await expect(tab(page, '系统消息')).toContainText('11')
  // A notice without an order has no link.
  await expect(card(page, '通知02').getByRole('button')).toHaveText(['消息确认'])

  for (const title of ['通知10', '通知20', '通知21']) await card(page, title).scrollIntoViewIfNeeded()
  const position = await card(page, '通知21').boundingBox()
  await card(page, '通知21').getByRole('button', { name: '订单编号' }).click()
  await expect(page).toHaveURL(/#\/orderinfochange$/)
  /** Returns the sizes of the requested pages, without the badge's requests for a single row. */
  const getRequestedPageSizes = async () => {
    const requests = (await server.requests()).filter(({ path }) => path.includes('user-message'))
    return requests.flatMap(({ query }) => JSON.stringify(query).match(/"limit":"(\d\d)"/)?.[1] ?? [])
  }
  const before = await getRequestedPageSizes()
  expect(before.length).toBeGreaterThan(2)
  await button(page, '返回').click()
  await expect(card(page, '通知21')).toBeVisible()
  expect((await card(page, '通知21').boundingBox())?.y).toBeCloseTo(position?.y ?? 0, -1)
  expect(await getRequestedPageSizes()).toEqual(before)

  // At the top of the list, polling loads only the first page and not all pages that the user has scrolled through.
  await page.locator('.scroll-container').evaluate((box) => box.scrollTo(0, 0))
  await page.clock.runFor(11_000)
  await expect.poll(async () => (await getRequestedPageSizes())[before.length]).toBe('10')

  await tab(page, '系统消息').dispatchEvent('pointerdown')
  await page.clock.runFor(600)
  await expect(page.getByText('是否批量批阅系统消息?')).toBeVisible()
  await button(page, '是').click()
  await expect(page.getByText('系统消息批阅成功')).toBeVisible()
  await expect(tab(page, '系统消息')).toHaveText('系统消息')
})

test('going back restores the message list as it was, and opening it again loads new messages', async ({
  page,
  server,
  signIn,
}) => {
  await createMessages(page, server)
  await server.change('orders', 'slab', { state: 'pts_arranging' })
  const [newest] = await server.records<object>('messages')
  const send = (title: string) =>
    server.add('messages', { ...newest, taskMsgID: title, title, createTime: new Date(NOW + 1000).toISOString() })
  await signIn('customer')
  await openMessages(page)
  for (const title of ['通知10', '通知20', '通知21']) await card(page, title).scrollIntoViewIfNeeded()
  const position = await card(page, '通知21').boundingBox()
  for (const title of ['甲', '乙']) {
    await send(title)
    await card(page, '通知21').getByRole('button', { name: '订单编号' }).click()
    await button(page, '菜单').click()
    await page.getByText('历史消息').click()
    await expect(card(page, title)).toBeVisible()
    await button(page, '返回').click()
    await expect(page).toHaveURL(/orderinfo$/)
    await button(page, '返回').click()
    await expect(card(page, '通知21')).toBeVisible()
    expect((await card(page, '通知21').boundingBox())?.y).toBeCloseTo(position?.y ?? 0, -1)
  }

  // The order fails to load. The user then opens the message list again, from the navigation bar.
  await server.fail({ path: '/bills/api/v1/prd-task/slab', message: 'record not found' })
  await card(page, '通知21').getByRole('button', { name: '订单编号' }).click()
  await server.clearFaultsAfterUse()
  await page.getByRole('navigation').getByRole('button', { name: '订单' }).click()
  await expect(page).toHaveURL(/orderlist/)
  await openMessages(page)
  await expect(card(page, '乙')).toBeInViewport()
})

test('on a desktop, the message list stays complete while new messages load', async ({ page, server, signIn }) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await page.clock.install({ time: NOW })
  await createMessages(page, server)
  await signIn('customer')
  await openMessages(page)
  await expect(card(page, '通知20')).toBeVisible()
  const [newest] = await server.records<object>('messages')
  await server.add('messages', { ...newest, taskMsgID: 'new', title: '通知00' })
  const counts = page.evaluate(async () => {
    const seen = new Set<number>()
    const count = () => seen.add(document.querySelectorAll('article').length)
    const observer = new MutationObserver(count)
    observer.observe(document.body, { childList: true, subtree: true })
    while (!document.body.innerText.includes('通知00')) await new Promise(requestAnimationFrame)
    return [...seen]
  })
  await page.clock.fastForward(10_000)
  expect(Math.min(...(await counts))).toBeGreaterThanOrEqual(20)
})

test('the list keeps its scroll position if the user scrolls down while the newest messages load', async ({
  page,
  server,
  signIn,
}) => {
  await createMessages(page, server)
  await signIn('customer')
  await openMessages(page)
  const scrollTo = (top: number) =>
    page.locator('.scroll-container').evaluate((box, value) => (box.scrollTop = value), top)
  const waitForPageRequest = (count: number) =>
    page.waitForRequest((request) => request.url().includes('user-message') && request.url().includes(`limit=${count}`))
  for (const title of ['通知10', '通知20', '通知25']) await card(page, title).scrollIntoViewIfNeeded()
  await server.fail({ path: '/ibase/api/v1/prd-task-msg/user-message', blocked: true })
  const newest = waitForPageRequest(10)
  await scrollTo(0)
  await newest
  await expect(card(page, '通知01')).toBeInViewport()
  const all = waitForPageRequest(40)
  await scrollTo(1e6)
  await all
  await server.clearFaults()
  await expect(card(page, '通知25')).toBeInViewport()
})

test('withdrawing a report allows the same report again immediately, even after a restart', async ({
  page,
  server,
  signIn,
}) => {
  await createMessages(page, server)
  await signIn('customer')
  await page.getByRole('navigation').getByRole('button', { name: '订单' }).click()
  await expect(page).toHaveURL(/orderlist/)
  await page.getByRole('button').filter({ hasText: 'D1' }).first().click()
  await expect(page).not.toHaveURL(/orderlist/)

  const report = async (reason: string) => {
    await page.evaluate(() => (location.hash = '#/orderreport'))
    for (const choice of ['暂停供应', '1小时内', reason]) await button(page, choice).click()
    await button(page, '发送').click()
  }
  await report('工地停工')
  await expect(page.getByText('消息发送成功')).toBeVisible()
  await expect(page).not.toHaveURL(/orderreport/)
  await report('工地停工')
  await expect(page.getByText('与上一条回报内容重复')).toBeVisible()

  await page.evaluate(() => (location.hash = '#/messagebox'))
  await expect(tab(page, '我的反馈')).toBeVisible()
  await page.reload()
  // The next report refers to the order that the home screen shows.
  await expect(page.getByText('D1', { exact: true })).toBeVisible()
  await page.evaluate(() => (location.hash = '#/messagebox'))
  await tab(page, '我的反馈').click()
  await card(page, '工地停工').getByRole('button', { name: '撤销反馈' }).click()
  await button(page, '是').click()
  await expect(card(page, '工地停工')).toContainText('已撤销')
  await report('工地停工')
  await expect(page.getByText('消息发送成功')).toBeVisible()
})

test('the audio player is hidden again after a message has been read aloud', async ({ page, server, signIn }) => {
  await signIn('customer')
  await expect(page.getByRole('navigation')).toBeVisible()
  const users = await server.records<{ id: string; mobileNo: string }>('users')
  const customerId = users.find(({ mobileNo }) => mobileNo === demoMobileNo('customer'))?.id
  const notice = { category: 'ptmcr_message', type: 'msg_common', title: '通知', body: '请注意', state: 'ptms_new' }
  await server.add('messages', {
    ...notice,
    taskMsgID: 'm1',
    receiverID: customerId,
    createTime: E2E_START_TIME,
  })
  const player = page.locator('audio')
  const playerShown = player.waitFor()
  await page.clock.fastForward(10_000)
  await playerShown
  await player.waitFor({ state: 'hidden' })
})

test('a message search is saved only if the user confirms it, and an announcement requires a topic or a text', async ({
  page,
  signIn,
}) => {
  await signIn('scheduler')
  await expect(page).toHaveURL(/#\/homepage$/)
  const openScreen = (screen: string) => page.evaluate((name) => void (location.hash = `#/${name}`), screen)
  const selected = page.locator('main').getByRole('button', { pressed: true })

  await openScreen('searchmsgfilter')
  for (const option of ['施工中', '运送中', '昨天']) await button(page, option).click()
  await button(page, '确定').click()
  await expect(page).toHaveURL(/#\/homepage$/)
  await openScreen('searchmsgfilter')
  await expect(selected).toHaveText(['运送中', '施工中', '昨天'])
  await button(page, '重置').click()
  await expect(selected).toHaveText(['全部', '全部'])
  await button(page, '返回').click()
  await openScreen('searchmsgfilter')
  await expect(selected).toHaveText(['运送中', '施工中', '昨天'])

  await openScreen('broadcasting')
  // This topic is selected by default, so the tap deselects it.
  await button(page, '台风天气').click()
  await button(page, '发送').click()
  await expect(page.getByText('以上未选, 其他说明不能为空')).toBeVisible()
  await button(page, '放假').click()
  await expect(page.getByRole('alert')).toHaveCount(0)
})
