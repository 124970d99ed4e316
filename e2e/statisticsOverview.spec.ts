import type { Page } from '@playwright/test'
import { button } from './fields'
import { expect, simulateReconnect, test, type Server } from './fixtures'

const NOW = '2020-05-20T10:30:00+08:00'

const waybill = (time: string, signVolume: number, fields = {}) => ({
  state: 'ptds_completed',
  endProductionTime: `2020-${time}:10:00+08:00`,
  totalVolume: signVolume,
  signVolume,
  ...fields,
})
const waitTimes = { arriveTime: '2020-05-20T09:00:00+08:00', startUnloadTime: '2020-05-20T09:40:00+08:00' }

async function preparePlant(page: Page, server: Server): Promise<void> {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  await server.replace('waybills', [
    waybill('05-20T08', 20, waitTimes),
    waybill('05-20T09', 10.25),
    waybill('05-20T10', 6),
    waybill('05-03T10', 12000),
    waybill('03-01T10', 400),
  ])
}

/** Points at a bar of a chart. The first bar has the index 0. */
async function pointAt(page: Page, chart: string, index: number, barCount: number): Promise<void> {
  const canvas = page.getByRole('img', { name: chart }).locator('canvas')
  const { width = 0, height = 0 } = (await canvas.boundingBox()) ?? {}
  // The bars start 60 px from the left edge and end 15 px from the right one.
  await canvas.hover({ position: { x: 60 + ((width - 75) * (index + 0.5)) / barCount, y: height / 2 } })
}

test('a manager compares the statistics of the day, month and year', async ({ page, server, signIn }) => {
  await preparePlant(page, server)
  await signIn('senior')
  await page.getByRole('navigation').getByRole('button', { name: '统计' }).click()
  const cards = page.getByRole('button', { name: /^(今天|本月|本年)/ })
  await expect(cards).toHaveText([/36\.3/, /12,036\.3/, /12,436\.3/])
  await pointAt(page, '今天销售方量', 4, 12)
  await expect(page.getByText('8:00~9:59')).toContainText('销售方量：30.3方')
  const ring = (name: string) => page.getByRole('figure', { name })
  await expect(ring('压车率')).toContainText('33.3%')
  await expect(ring('断车率')).toContainText('0%')

  const getRequestedPeriods = async () =>
    (await server.requests())
      .filter(({ path }) => path.endsWith('/statistics'))
      .map(({ query }) => String((query?.filter as { period?: string }).period))
  const before = (await getRequestedPeriods()).length
  await cards.nth(2).click()
  await expect(ring('压车率')).toContainText('20%')
  await pointAt(page, '本年销售方量', 2, 12)
  await expect(page.getByText('3月')).toContainText('销售方量：400方')
  expect((await getRequestedPeriods()).slice(before).sort()).toEqual(['monthly', 'yearly'])

  // If a period fails to load, the data of another period must not be shown in its place.
  await server.fail({ path: '/ibase/api/v1/statistics', message: 'out of order' })
  await cards.nth(1).click()
  await expect(page.getByText('out of order').first()).toBeVisible()
  await expect(ring('压车率')).toContainText('–')
  await pointAt(page, '本月销售方量', 2, 31)
  await expect(page.getByText('5月3号')).toContainText('销售方量：12,000方')
})

test.describe('on a phone', () => {
  test.use({ hasTouch: true })

  test('tapping a chart opens its tooltip, and scrolling past it does not', async ({ page, server, signIn }) => {
    await preparePlant(page, server)
    await signIn('senior')
    await page.getByRole('navigation').getByRole('button', { name: '统计' }).click()
    const canvas = page.getByRole('img', { name: '今天销售方量' }).locator('canvas')
    const tooltip = page.getByText('8:00~9:59')
    const { x = 0, y = 0, width = 0, height = 0 } = (await canvas.boundingBox()) ?? {}
    // The middle of the bar with the index 4; see `pointAt`.
    const [left, top] = [x + 60 + ((width - 75) * 4.5) / 12, y + height / 2]
    const devTools = await page.context().newCDPSession(page)
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...offsets: number[]) =>
      devTools.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: offsets.map((offset) => ({ x: left, y: top + offset })),
      })

    await touch('touchStart', 0)
    await touch('touchEnd')
    await expect(tooltip).toBeVisible()
    await touch('touchStart', 0)
    for (const offset of [-10, -20, -30, -40]) await touch('touchMove', offset)
    await touch('touchEnd')
    await expect(tooltip).toBeHidden()
  })
})

test('statistics that failed to load can be retried with one tap', async ({ page, server, signIn }) => {
  await preparePlant(page, server)
  await signIn('senior')
  await expect(page).toHaveURL(/#\/homepage$/)
  await server.fail({ path: '/ibase/api/v1/statistics', message: 'out of order' })
  await page.getByRole('navigation').getByRole('button', { name: '统计' }).click()
  const overview = page.locator('.kro-kinds-of-statis')
  await expect(overview.getByText('–')).toHaveCount(7)
  await expect(overview.getByRole('button', { name: '重试' })).toBeVisible()
  await server.clearFaultsAfterUse()
  await button(page, '重试').click()
  await expect(page.getByRole('button', { name: /^(今天|本月|本年)/ })).toHaveText([/36\.3/, /12,036\.3/, /12,436\.3/])
  await expect(page.getByRole('figure', { name: '压车率' })).toContainText('33.3%')
})

test('the stock of each mixing line is shown once all requests have succeeded', async ({ page, server, signIn }) => {
  const silo = { presentQuantity: 41_000, maxQuantity: 50_000, minQuantityWarning: 10_000, maxQuantityWarning: 40_000 }
  const lines = await server.records<{ mixerID: string; name: string }>('mixingLines')
  const second = lines.find(({ name }) => name === '2号线')
  await server.replace('stock', [
    { ...silo, mixerID: second?.mixerID, code: 'S1', name: '水泥仓', state: 'mis_enabled' },
    { ...silo, mixerID: second?.mixerID, code: 'S2', name: '旧仓', state: 'mis_disabled' },
  ])
  await server.fail({ path: '/base/api/v1/inventory', message: 'out of order', times: 1 })
  await server.fail({ path: '/base/api/v1/rmcplant', lost: true })
  await signIn('senior')
  await button(page, '库存统计').click()
  await button(page, '重试').click()
  await expect(page.getByRole('heading', { level: 2 })).toHaveText(['共用库存'])
  await server.clearFaultsAfterUse()
  await simulateReconnect(page)
  await expect(page.getByRole('heading', { level: 2 })).toHaveText(['共用库存', '2号线'])
  await page.getByRole('img', { name: '库存' }).nth(1).locator('canvas').hover()
  await expect(page.getByText('S1 - 水泥仓')).toContainText('库存：41吨')
})
