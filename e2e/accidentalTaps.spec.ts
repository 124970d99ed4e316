import type { Locator, Page } from '@playwright/test'
import { button, field } from './fields'
import { expect, test } from './fixtures'

test.use({ hasTouch: true })

type Point = [x: number, y: number]

async function centerOf(target: Locator): Promise<Point> {
  const { x = 0, y = 0, width = 0, height = 0 } = (await target.boundingBox()) ?? {}
  return [x + width / 2, y + height / 2]
}

/** Stops the page's clock, so that a busy machine doesn't change the time between two taps. */
async function stopClock(page: Page): Promise<void> {
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 1000)
}

test('a second tap at the same point answers a question only if the user has had time to read it', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('sale')
  await button(page, '订单').click()
  await page.getByRole('article').filter({ hasText: '待计划' }).first().click()
  const question = page.getByRole('dialog')
  await expect(button(page, '撤销审核')).toBeEnabled()
  const point = await centerOf(button(page, '撤销审核'))
  const countChanges = async () => (await server.requests()).filter(({ method }) => method === 'PUT').length
  const before = await countChanges()

  async function openQuestion() {
    await stopClock(page)
    await page.touchscreen.tap(...point)
    await expect(question).toBeVisible()
    await page.clock.runFor(450)
    // The buttons of the question are now below the finger.
    await expect
      .poll(async () => Math.abs((await centerOf(question.getByRole('button', { name: '是' })))[1] - point[1]))
      .toBeLessThan(24)
  }
  await openQuestion()
  await page.touchscreen.tap(...point)
  await page.touchscreen.tap(...point)
  await expect(question).toBeVisible()
  expect(await countChanges()).toBe(before)

  // A tap elsewhere counts at once.
  const [x, y] = await centerOf(question.getByRole('button', { name: '否' }))
  await page.touchscreen.tap(x - 30, y)
  await page.clock.resume()
  await expect(question).toBeHidden()

  // So does a tap after a key, because the user's hand was on the keyboard.
  await openQuestion()
  await page.keyboard.press('Shift')
  await page.touchscreen.tap(...point)
  await page.clock.resume()
  await expect(question).toBeHidden()
})

test('a second tap on the same button does not accept changes that the first one has shown', async ({
  page,
  server,
  signIn,
}) => {
  const orders = await server.records<{ taskID: string; state: string; constructionSite: string }>('orders')
  const order = orders.find(({ state }) => state === 'pts_signing')
  if (!order) throw new Error('there is no order to be approved')
  await signIn('sale')
  await page.getByRole('article').filter({ hasText: order.constructionSite }).first().click()
  await expect(button(page, '审核通过')).toBeEnabled()
  await server.change('orders', order.taskID, { estimatedVolume: 960 })
  const point = await centerOf(button(page, '审核通过'))
  const isApproved = async () => (await server.requests()).some(({ path }) => path.includes('/approve/'))

  await stopClock(page)
  await page.touchscreen.tap(...point)
  await expect(page.getByText('已变更，请核对后再提交')).toBeVisible()
  await expect(button(page, '审核通过')).toBeEnabled()
  await page.clock.runFor(450)
  await page.touchscreen.tap(...point)
  await expect(button(page, '审核通过')).toBeEnabled()
  await page.clock.runFor(1000)
  expect(await isApproved()).toBe(false)
  await page.mouse.click(...point)
  await expect.poll(isApproved).toBe(true)
})

test('quick taps on the same button all count', async ({ page, signIn }) => {
  await signIn('sale')
  await button(page, '订单').click()
  await button(page, '我要下单').click()
  await button(page, '创建临时合同').click()
  const distance = field(page, '运距')
  const add = distance.getByRole('button', { name: '增加' })
  // Waits until the dialog has stopped moving.
  await add.click({ trial: true })
  const point = await centerOf(add)
  await stopClock(page)
  for (let count = 0; count < 5; count += 1) await page.touchscreen.tap(...point)
  await expect(distance.getByRole('textbox')).toHaveValue('5.0')
})

test('a tap counts where the user has just begun to scroll', async ({ page, signIn }) => {
  await signIn('sale')
  await button(page, '订单').click()
  const rows = page.getByRole('article')
  const [x, y] = await centerOf(rows.nth(2))
  const client = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    client.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x, y })
  for (let distance = 5; distance <= 250; distance += 5) await touch('touchMove', { x, y: y - distance })
  // If the finger rests before it leaves the screen, the list stops at once.
  await page.waitForTimeout(300)
  await touch('touchEnd')
  expect((await centerOf(rows.nth(2)))[1]).toBeLessThan(y - 100)
  await page.touchscreen.tap(x, y)
  await expect(page.getByRole('heading', { name: '订单详情' })).toBeVisible()
})

test('a row can be opened again immediately after going back with a key', async ({ page, signIn }) => {
  await signIn('sale')
  const first = page.getByRole('article').first()
  const point = await centerOf(first)
  for (let count = 0; count < 2; count += 1) {
    await page.touchscreen.tap(...point)
    await expect(page).toHaveURL(/orderinfo/)
    await page.goBack()
    await expect(first).toBeVisible()
  }
})

test('a tap counts at the same point if the keyboard has moved the page in between', async ({ page, signIn }) => {
  await signIn('sale')
  await button(page, '订单').click()
  await button(page, '我要下单').click()
  await button(page, '创建临时合同').click()
  const distance = field(page, '运距')
  const increase = distance.getByRole('button', { name: '增加' })
  const closed = { width: 375, height: 667 }
  const open = { width: 375, height: 340 }
  await page.setViewportSize(open)
  // Wait until the dialog has opened completely.
  await increase.click({ trial: true })
  const point = await centerOf(increase)
  await page.setViewportSize(closed)
  await stopClock(page)
  await page.touchscreen.tap(...point)
  await page.setViewportSize(open)
  await expect.poll(() => centerOf(increase)).toEqual(point)
  await page.clock.runFor(1000)
  await page.touchscreen.tap(...point)
  await expect(distance.getByRole('textbox')).toHaveValue('1.0')
})

test('two quick taps on the map button open the map, and do not close it again', async ({ page, signIn }) => {
  await signIn('driver')
  const point = await centerOf(button(page, '地图'))
  await stopClock(page)
  await page.touchscreen.tap(...point)
  await page.clock.runFor(450)
  await expect(button(page, '统计')).toBeVisible()
  await page.touchscreen.tap(...point)
  await page.clock.resume()
  await expect(button(page, '统计')).toBeVisible()
})

test('a double tap on 下一步 does not skip a step of the order guide, but slower taps count', async ({
  page,
  signIn,
}) => {
  await signIn('sale')
  await button(page, '订单').click()
  await page.getByRole('article').filter({ hasText: '待审核' }).first().click()
  await button(page, '修改').click()
  const next = button(page, '下一步')
  const [x, y] = await centerOf(next)
  // The next step has two buttons, and the same one is on the right.
  const tapNext = () => page.touchscreen.tap(x * 1.5, y)
  await stopClock(page)
  await tapNext()
  await expect(button(page, '上一步')).toBeVisible()
  await page.clock.runFor(300)
  await tapNext()
  await expect(next).toBeVisible()
  await page.clock.runFor(500)
  await tapNext()
  await expect(button(page, '确认修改')).toBeVisible()
})

test('a double tap on 拍摄 opens only one file dialog', async ({ page, signIn }) => {
  await signIn('driver')
  await button(page, '货单').click()
  await page.getByRole('article').first().click()
  await button(page, '异常反馈').click()
  let dialogs = 0
  page.on('filechooser', () => (dialogs += 1))
  const point = await centerOf(button(page, '拍摄'))
  await page.touchscreen.tap(...point)
  await page.touchscreen.tap(...point)
  await page.waitForTimeout(900)
  expect(dialogs).toBe(1)
  await page.touchscreen.tap(...point)
  await expect.poll(() => dialogs).toBe(2)
})

test('a tap on a button counts if the previous tap has narrowly missed it', async ({ page, signIn }) => {
  await signIn('sale')
  await button(page, '订单').click()
  await page.getByRole('article').filter({ hasText: '待计划' }).first().click()
  const withdraw = button(page, '撤销审核')
  await expect(withdraw).toBeEnabled()
  const [x, y] = await centerOf(withdraw)
  const { height = 0 } = (await withdraw.boundingBox()) ?? {}
  const top = y - height / 2
  await page.touchscreen.tap(x, top - 12)
  await page.touchscreen.tap(x, top + 6)
  await expect(page.getByRole('dialog')).toBeVisible()
})

test('quick taps on a wheel all count', async ({ page, signIn }) => {
  await signIn('groupBoss')
  await button(page, '第2页').click()
  await button(page, '生产分析').last().click()
  const materials = page.getByRole('region', { name: '厂商消耗分析' })
  await materials.getByRole('button', { name: '需要查询的月份' }).click()
  const months = page.getByRole('dialog').locator('.van-picker-column').last()
  const chosen = months.locator('.van-picker-column__item--selected')
  const first = Number(await chosen.textContent())
  const [x, y] = await centerOf(chosen)
  for (const count of [1, 2, 3]) {
    await page.touchscreen.tap(x, y - 44)
    await expect(chosen).toHaveText(String(first - count).padStart(2, '0'))
  }
})

test('the search field works at once after rows have moved, but the rows ignore taps for a moment', async ({
  page,
  signIn,
}) => {
  await signIn('sale')
  await button(page, '订单').click()
  const points = [await centerOf(page.getByRole('searchbox')), await centerOf(page.getByRole('article').first())]
  const targets = await page.evaluate((tapped) => {
    document.documentElement.classList.add('blocks-taps')
    return tapped.map((point) => document.elementFromPoint(...point)?.closest('input, article')?.tagName)
  }, points)
  expect(targets).toEqual(['INPUT', undefined])
})
