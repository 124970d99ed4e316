import type { Page } from '@playwright/test'
import type { DemoRole } from '../devserver/accounts'
import { button } from './fields'
import { expect, test, waitForRetry, type Server } from './fixtures'

const EVENING = '2020-05-20T22:00:00+08:00'
const NIGHT_MS = 9.5 * 3_600_000

const waybill = (dayAndHour: string, totalVolume: number) => ({
  contractID: 'contract 1',
  state: 'ptds_completed',
  endProductionTime: `2020-05-${dayAndHour}:10:00+08:00`,
  totalVolume,
  signVolume: totalVolume,
})

/** Creates waybills for two days. Those of the second day count only once it has begun. */
async function preparePlant(page: Page, server: Server): Promise<void> {
  await page.clock.install({ time: EVENING })
  await server.setTime(EVENING)
  await server.replace('orders', [])
  await server.replace('projects', [{ contractID: 'contract 1', projectName: '工地1' }])
  await server.replace('waybills', [waybill('20T08', 100), waybill('20T09', 200), waybill('21T06', 40)])
}

/** Lets nine and a half hours pass while the app stays open, such as the night from 22:00 to 07:30. */
async function advanceClocks(page: Page, server: Server): Promise<void> {
  await server.advanceTime(NIGHT_MS)
  await page.clock.fastForward(NIGHT_MS)
}

const homeScreens: [DemoRole, path: string][] = [
  ['scheduler', '/ibase/api/v1/statistics'],
  ['boss', '/boss/api/v1/app/produce-'],
]
for (const [role, path] of homeScreens) {
  test(`the home screen of a ${role} user switches to the new day, also if it showed an earlier period`, async ({
    page,
    server,
    signIn,
  }) => {
    await preparePlant(page, server)
    await signIn(role)
    const today = page.locator('dl > div', { hasText: '今日生产方量' })
    const chart = page.getByText(/^累计实际生产方量:\d/)
    await expect(today).toContainText('300')
    await expect(chart).toContainText('300')
    await button(page, '昨天').click()
    await expect(chart).toContainText(/:0/)

    // The first requests of the morning fail, so the screen has to repeat them.
    await server.fail({ path, status: 502, times: 4 })
    await advanceClocks(page, server)
    await server.waitForFaults()
    await waitForRetry(page, () => expect(today).toContainText('40', { timeout: 2000 }))
    await expect(chart).toContainText('40')
  })
}

test('the open statistics page switches to the new day, in the summary as well as in the list', async ({
  page,
  server,
  signIn,
}) => {
  await preparePlant(page, server)
  await signIn('senior')
  await button(page, '发货统计').click()
  await expect(page.getByText('发货300方2车')).toBeVisible()
  await expect(page.getByText('300方/2车', { exact: true })).toBeVisible()
  await server.fail({ path: '/ibase/api/v1/statistics', status: 502, times: 4 })
  await advanceClocks(page, server)
  await server.waitForFaults()
  for (const text of ['发货40方1车', '40方/1车'])
    await waitForRetry(page, () => expect(page.getByText(text, { exact: true })).toBeVisible({ timeout: 2000 }))

  await button(page, '返回').click()
  await page.getByRole('navigation').getByRole('button', { name: '统计' }).click()
  await expect(button(page, /^今天/)).toContainText('40')
  await server.add('waybills', waybill('22T01', 7))
  // From 07:30 to 02:30 of the next day.
  await advanceClocks(page, server)
  await advanceClocks(page, server)
  await expect(button(page, /^今天/)).toContainText('7')
  await expect(button(page, /^本月/)).toContainText('347')
})

const statistics: [DemoRole, yesterday: string, today: string][] = [
  ['scheduler', '今日生产方量300', '今日生产方量40'],
  ['boss', '今日生产方量300', '今日生产方量40'],
  ['senior', '今天 300', '今天 40'],
]
for (const [role, yesterday, today] of statistics) {
  test(`a ${role} user who is offline in the morning sees no outdated statistics`, async ({
    page,
    server,
    signIn,
    context,
  }) => {
    await preparePlant(page, server)
    await signIn(role)
    if (role === 'senior') await page.getByRole('navigation').getByRole('button', { name: '统计' }).click()
    const statistic = (text: string) => page.locator('dl > div, .periods button').filter({ hasText: text }).first()
    await expect(statistic(yesterday)).toBeVisible()

    await context.setOffline(true)
    await advanceClocks(page, server)
    await expect(statistic(yesterday.replace('300', '–'))).toBeVisible()
    await expect(page.getByText('300')).toBeHidden()
    await context.setOffline(false)
    await expect(statistic(today)).toBeVisible()
  })
}
