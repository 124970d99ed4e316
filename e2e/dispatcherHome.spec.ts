import type { Page } from '@playwright/test'
import { expect, pullDown, test, type Server } from './fixtures'

const NOW = '2020-05-20T14:30:00+08:00'

const waybill = (hour: string, totalVolume: number, pourWay = 'ptpw_pumping') => ({
  state: 'ptds_completed',
  endProductionTime: `2020-05-20T${hour}:10:00+08:00`,
  totalVolume,
  pourWay,
})
const trucks = (count: number, state: string) => Array.from({ length: count }, () => ({ species: 'scsp_mixer', state }))

/** Replaces the plant's records, so that the test knows all statistics of the day. */
async function preparePlant(page: Page, server: Server): Promise<void> {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  const lineStates = ['sms_mixing', 'sms_mixing', 'sms_mixing', 'sms_standby', 'sms_pause']
  await server.replace(
    'mixingLines',
    lineStates.map((state) => ({ state })),
  )
  await server.replace('waybills', [waybill('08', 20), waybill('08', 10.25, 'ptpw_self'), waybill('14', 12)])
  await server.replace('cars', [
    ...trucks(12, 'scst_in'),
    ...trucks(28, 'scst_delivering'),
    ...trucks(1, 'scst_maintenance'),
  ])
  await server.replace('orders', [
    { state: 'pts_opening', pourWay: 'ptpw_pumping' },
    { state: 'pts_suspending' },
    { state: 'pts_opening', pourWay: 'ptpw_self' },
  ])
}

test("the dispatcher's home screen shows today's production and earlier periods, and opens other screens", async ({
  page,
  server,
  signIn,
}) => {
  await preparePlant(page, server)
  await signIn('scheduler')
  const totals = page.getByRole('definition')
  // Planned and produced volume, trips, mixing lines (busy/idle), trucks (ready/in service) and orders (pumped/others).
  await expect(totals).toHaveText(['0', '42.3', '3', '3/1', '12/40', '1/2'])

  const tab = (name: string) => page.getByRole('button', { name, exact: true })
  const chart = page.getByRole('img', { name: /生产方量$/ })
  await expect(page.getByText('累计实际生产方量:42.3方')).toBeVisible()
  await chart.locator('canvas').hover()
  await expect(page.getByText('10:00~10:59')).toContainText('累计泵送方量:20.0方')
  await tab('非泵方量').click()
  await expect(page.getByText('累计实际泵送方量:32.0方')).toBeVisible()
  // The page keeps the old data until the new data has loaded.
  await server.fail({ path: '/ibase/api/v1/statistics', blocked: true, times: 1 })
  await tab('十日').click()
  await server.waitForFaults()
  await expect(tab('今日')).toHaveAttribute('aria-pressed', 'true')
  await expect(page.getByText('累计实际泵送方量:32.0方')).toBeVisible()
  await server.clearFaultsAfterUse()
  await expect(tab('十日')).toHaveAttribute('aria-pressed', 'true')
  await expect(chart).toHaveAccessibleName('十日生产方量')
  await expect(page.getByText('累计实际生产方量:42.3方')).toBeVisible()

  await server.fail({ path: '/ibase/api/v1/statistics', message: 'out of order', times: 1 })
  await tab('去年').click()
  await expect(page.getByText('out of order')).toBeVisible()
  await expect(tab('十日')).toHaveAttribute('aria-pressed', 'true')

  await server.add('waybills', waybill('14', 12303.42))
  await pullDown(page)
  await expect(totals).toHaveText(['0', '12,345.7', '4', '3/1', '12/40', '1/2'])
  await expect(chart).toHaveAccessibleName('今日生产方量')

  // The page of tiles and the period are still selected when the user comes back.
  await tab('本年').click()
  await page.getByRole('button', { name: '第2页' }).click()
  await tab('出车统计').click()
  await expect(page).toHaveURL(/#\/vehiclestatisbasevehicle$/)
  await page.goBack()
  await expect(chart).toHaveAccessibleName('本年生产方量')
  await expect(tab('出车统计')).toBeInViewport()
})

test('enlarging the window to desktop size shows the tiles of all pages', async ({ page, signIn }) => {
  const tile = (name: string) => page.getByRole('button', { name, exact: true })
  await signIn('scheduler')
  await page.getByRole('button', { name: '第2页' }).click()
  await expect(tile('经营计划')).not.toBeInViewport()
  await page.setViewportSize({ width: 1440, height: 900 })
  for (const name of ['经营计划', '车辆位置', '出车统计']) await expect(tile(name)).toBeInViewport({ ratio: 0.9 })
  await page.setViewportSize({ width: 375, height: 667 })
  await expect(tile('经营计划')).not.toBeInViewport()
  await expect(tile('出车统计')).toBeInViewport()
})
