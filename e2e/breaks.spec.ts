import type { Page } from '@playwright/test'
import { demoMobileNo } from '../devserver/accounts'
import { pathOf } from '../devserver/app'
import { button, field } from './fields'
import { expect, setPageHidden, test, type Server } from './fixtures'

const MORNING = '2024-05-20T08:05:00+08:00'
const BREAK_MS = 3 * 3_600_000

/** Lets time pass, with the app in the background or in a window that stays visible. */
async function takeBreak(
  page: Page,
  server: Server,
  { isHidden = true, duration = BREAK_MS, during = async () => undefined as unknown } = {},
): Promise<void> {
  if (isHidden) await setPageHidden(page, true)
  await server.advanceTime(duration)
  await page.clock.fastForward(duration)
  await during()
  if (isHidden) await setPageHidden(page, false)
}

test.use({ hasTouch: true })
test.beforeEach(async ({ page, server }) => {
  await page.clock.install({ time: MORNING })
  await server.reset(MORNING)
})

const order = (index: number) => ({
  contractID: 'garden',
  projectName: '湖滨花园二期',
  taskID: `order ${index}`,
  taskNo: `2405200${String(index).padStart(2, '0')}`,
  constructionSite: `第${index}段`,
  state: 'pts_signing',
  createTime: new Date(Date.UTC(2024, 4, 19, 0, index)).toISOString(),
  estimatedVolume: 120,
  pourWay: 'ptpw_self_dump',
  strengthNo: 'C30',
  points: 1,
  targetVolume: 30,
})
const card = (page: Page, index: number) => page.getByRole('article').filter({ hasText: `第${index}段` })

async function openOrders(page: Page, server: Server, signIn: (role: 'customer') => Promise<void>): Promise<void> {
  const users = await server.records<{ id: string; name: string; mobileNo: string }>('users')
  const user = users.find(({ mobileNo }) => mobileNo === demoMobileNo('customer'))
  const manager = { contactID: user?.id, name: user?.name, mobileNo: user?.mobileNo }
  const people = { constructionManager: [manager], constructionMember: [], totalDistances: [] }
  await server.replace('projects', [
    { contractID: 'garden', projectName: '湖滨花园二期', state: 'scs_progressing', ...people },
  ])
  await server.replace(
    'orders',
    Array.from({ length: 35 }, (_, index) => order(index + 1)),
  )
  await signIn('customer')
  await page.getByRole('navigation').getByRole('button', { name: '订单' }).click()
}

test('after a break, a filtered list has new rows, and the one that the user was reading stays in place', async ({
  page,
  server,
  signIn,
}) => {
  await openOrders(page, server, signIn)
  // Safari doesn't keep the content in place when elements are added above it.
  await page.addStyleTag({ content: '* { overflow-anchor: none }' })
  await expect(card(page, 35)).toBeVisible()
  await takeBreak(page, server, { during: () => server.add('orders', order(36)) })
  await expect(card(page, 36)).toBeInViewport()

  await button(page, '订单状态').tap()
  await button(page, '已完成').tap()
  await button(page, '确定').tap()
  await expect(button(page, /^订单状态: /)).toBeVisible()
  // The filtered list starts again with its first page.
  await expect(page.getByRole('article')).toHaveCount(10)
  for (const index of [27, 17, 22]) await card(page, index).scrollIntoViewIfNeeded()
  const position = await card(page, 22).boundingBox()
  const addOrders = async () => {
    for (let index = 37; index <= 44; index += 1) await server.add('orders', order(index))
    await server.add('orders', { ...order(45), state: 'pts_completed' })
    await server.change('orders', 'order 22', { constructionSite: '第22段 已改' })
  }
  await takeBreak(page, server, { during: addOrders })
  await expect(card(page, 22)).toContainText('已改')
  expect(Math.abs(((await card(page, 22).boundingBox())?.y ?? 0) - (position?.y ?? 99))).toBeLessThan(2)
  await card(page, 44).scrollIntoViewIfNeeded()
  await expect(card(page, 45)).toHaveCount(0)
})

test('says once that data is old if the user comes back offline, and updates it when online', async ({
  page,
  server,
  signIn,
  context,
}) => {
  await openOrders(page, server, signIn)
  await expect(card(page, 35)).toBeVisible()
  await page.clock.fastForward(5000)
  await context.setOffline(true)
  await takeBreak(page, server, { during: () => server.add('orders', order(36)) })
  const error = page.getByRole('alert').filter({ hasText: '网络异常' })
  await expect(error).toBeVisible()
  await expect(card(page, 35)).toBeVisible()
  await page.clock.fastForward(4000)
  await expect(error).toBeHidden()
  await Promise.all([page.waitForEvent('requestfailed'), page.clock.fastForward(61_000)])
  await page.waitForTimeout(300)
  await expect(error).toBeHidden()
  await context.setOffline(false)
  await expect(card(page, 36)).toBeVisible()
})

test('the home page of a boss updates while nobody uses the mouse, and keeps the selected period', async ({
  page,
  server,
  signIn,
}) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  const waybill = (time: string, totalVolume: number) => ({
    contractID: 'contract 1',
    state: 'ptds_completed',
    endProductionTime: `2024-05-20T${time}:00+08:00`,
    totalVolume,
    signVolume: totalVolume,
  })
  await server.replace('orders', [])
  await server.replace('waybills', [waybill('07:10', 100)])
  await signIn('boss')
  const today = page.locator('dl > div', { hasText: '今日生产方量' })
  await expect(today).toContainText('100')
  await page.getByRole('button', { name: '今年' }).click()
  await takeBreak(page, server, { isHidden: false, during: () => server.add('waybills', waybill('10:30', 250)) })
  await expect(today).not.toContainText('100')
  await expect(page.getByRole('button', { name: '今年' })).toHaveAttribute('aria-pressed', 'true')
})

test('a break keeps the text of a report, and a waybill updates behind an open sheet', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('driver')
  await page.getByRole('navigation').getByRole('button', { name: '货单' }).tap()
  await page.getByRole('article').filter({ hasText: '运送中' }).first().tap()
  await button(page, '电话').tap()
  const sheet = page.getByRole('dialog')
  await expect(sheet).toBeVisible()
  const taskDetailNo = /发货编号\D*(\w+)/.exec(await page.locator('.content').innerText())?.[1]
  const changeSite = () => server.changeOne('waybills', { taskDetailNo }, { constructionSite: '东侧承台' })
  await takeBreak(page, server, { duration: 600_000, during: changeSite })
  await expect(page.getByText('东侧承台')).toBeAttached()
  await expect(sheet).toBeVisible()

  await page.keyboard.press('Escape')
  await button(page, '异常反馈').tap()
  const text = field(page, '其他问题').getByRole('textbox')
  await text.tap()
  await page.keyboard.type('路上有')
  await takeBreak(page, server, { duration: 600_000 })
  await page.keyboard.type('积水')
  await expect(text).toHaveValue('路上有积水')
})

test('an order that has changed during a break is not approved until the user has been told', async ({
  page,
  server,
  signIn,
}) => {
  await server.replace('orders', [{ ...order(1), estimatedVolume: 96 }])
  await signIn('sale')
  await page.getByRole('navigation').getByRole('button', { name: '订单' }).tap()
  await card(page, 1).tap()
  await expect(button(page, '审核通过')).toBeVisible()
  await takeBreak(page, server, {
    duration: 360_000,
    during: () => server.change('orders', 'order 1', { estimatedVolume: 960 }),
  })
  await expect(page.getByText('960方')).toBeVisible()
  await button(page, '审核通过').tap()
  await expect(page.getByText('960方（原96方）')).toBeVisible()

  // The user reads the change, approves the order and goes back at once, before the app has checked it again.
  await page.clock.runFor(1000)
  await server.fail({ path: pathOf('PRD_TASK_QUERY_URL'), blocked: true })
  // The browser's own clock is still running. A faster tap would be a double tap.
  await page.waitForTimeout(400)
  await button(page, '审核通过').tap()
  await server.waitForFaults()
  await button(page, '返回').tap()
  await expect(card(page, 1)).toBeVisible()
  await server.clearFaults()
  // They may already be looking at another order, so the message names this one.
  await expect(page.getByText(/订单.+审核通过/)).toBeVisible()
  const orders = await server.records<{ taskID: string; state: string }>('orders')
  expect(orders.find(({ taskID }) => taskID === 'order 1')?.state).toBe('pts_arranging')
})

test('the remaining minutes of a waybill update every minute, and stay while offline', async ({
  page,
  server,
  signIn,
  context,
}) => {
  const passMinutes = async (minutes: number) => {
    await server.advanceTime(minutes * 60_000)
    await page.clock.fastForward(minutes * 60_000)
  }
  await signIn('driver')
  await page.getByRole('navigation').getByRole('button', { name: '货单' }).tap()
  await page.getByRole('article').filter({ hasText: '运送中' }).first().tap()
  const readMinutes = async () => Number(/到达剩余\D*(\d+)分钟/.exec(await page.locator('.content').innerText())?.[1])
  await expect(page.getByText('到达剩余')).toBeVisible()
  const first = await readMinutes()
  await passMinutes(2)
  await expect.poll(readMinutes).toBeLessThan(first)

  const second = await readMinutes()
  await context.setOffline(true)
  const failure = page.waitForEvent('requestfailed')
  await passMinutes(2)
  await failure
  await expect(page.getByRole('alert').filter({ hasText: '网络异常' })).toBeVisible()
  expect(await readMinutes()).toBe(second)
  await context.setOffline(false)
  await expect.poll(readMinutes).toBeLessThan(second)
})

test('the fleet map moves the trucks every minute, and keeps its view and the selected truck', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('scheduler')
  await page.getByRole('button', { name: '车辆位置' }).click()
  await button(page, '车辆列表').click()
  await page.getByRole('button', { name: /^31 - / }).click()
  const selected = page.locator('.kro-map-label.chosen')
  await expect(selected).toHaveText('31')
  const cars = await server.records<{ code: string; state: string; lon?: number }>('cars')
  const parked = cars.find(({ state, lon }) => state === 'scst_in' && lon)
  const positions = async () => {
    const boxes = [selected, page.locator('.kro-map-label', { hasText: parked?.code })].map((label) =>
      label.boundingBox(),
    )
    return (await Promise.all(boxes)).map((box) => Math.round(box?.x ?? 0))
  }
  const [truckX, parkedX] = await positions()
  // When another truck appears, the map must not adjust its view.
  await server.change('cars', 'car0034', { lon: 120.2, lat: 30.2 })
  await server.advanceTime(3 * 60_000)
  await page.clock.fastForward(3 * 60_000)
  await expect.poll(async () => (await positions())[0]).not.toBe(truckX)
  expect((await positions())[1]).toBe(parkedX)
  await expect(selected).toHaveText('31')
})
