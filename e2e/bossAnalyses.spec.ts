import type { Page } from '@playwright/test'
import { demoMobileNo } from '../devserver/accounts'
import { expect, test, type Server } from './fixtures'

const panel = (page: Page, title: string) => page.getByRole('region', { name: title, exact: true })

async function getQueries(server: Server, path: string) {
  return (await server.requests()).filter((request) => request.path.endsWith(path)).map(({ query }) => query)
}

test('a boss sees only the analyses that they have rights to, and the data of a material loads when it is selected', async ({
  page,
  server,
  signIn,
}) => {
  const users = await server.records<{ id: string; mobileNo: string }>('users')
  const boss = users.find(({ mobileNo }) => mobileNo === demoMobileNo('boss'))?.id ?? ''
  const rights = ['boss_app_login', 'BOSS_APP_MENU_PROD', 'BOSS_APP_MENU_SALE_GROUP']
  await server.change('users', boss, { rights })
  await signIn('boss')
  const tiles = page.getByRole('button', { name: /分析$|^人力资源$/ })
  await expect(tiles).toHaveText(['生产分析', '生产分析', '销售分析'])

  await tiles.first().click()
  await expect(page.getByRole('banner').getByText('生产分析')).toBeVisible()
  const consumption = panel(page, '原材料消耗分析')
  await expect(consumption.getByText(/^今年:[\d.]+万吨$/)).toBeVisible()
  await expect(page.getByText(/^[\d,.]+吨$/)).toHaveCount(6)
  await consumption.getByRole('button', { name: '砂', exact: true }).click()
  await expect.poll(() => getQueries(server, 'consume-trend')).toEqual([{ materialType: '1' }, { materialType: '5' }])
  expect(await getQueries(server, 'consume-today')).toHaveLength(1)

  await page.goBack()
  await expect(tiles).toHaveCount(3)
  await page.goForward()
  await expect(consumption).toBeVisible()
})

test('a chart always shows the data of the highlighted tab, even after late or failed responses', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('boss')
  await page.getByRole('button', { name: '质量分析' }).first().click()
  const rates = panel(page, '原材料合格率')
  const tab = (name: string) => rates.getByRole('button', { name, exact: true })
  const chart = rates.getByRole('img')
  await expect(chart).toHaveAccessibleName(/合格率:[\d.]+%$/)
  const cementData = String(await chart.getAttribute('aria-label'))

  // The response for sand arrives after the user has switched to stones, and must not replace their data.
  const path = '/boss/api/v1/app/material-pass-rate'
  await server.fail({ path, held: true, times: 1 })
  await tab('砂').click()
  await expect(rates.getByText('加载中')).toBeVisible()
  await server.waitForFaults()
  await tab('石子').click()
  await expect(chart).not.toHaveAccessibleName(cementData)
  const stoneData = String(await chart.getAttribute('aria-label'))
  await server.recover()
  await page.waitForTimeout(500)
  await expect(chart).toHaveAccessibleName(stoneData)

  await server.fail({ path, message: 'out of order', times: 1 })
  await tab('水泥').click()
  await expect(page.getByText('out of order')).toBeVisible()
  await expect(tab('石子')).toHaveAttribute('aria-pressed', 'true')
  await expect(chart).toHaveAccessibleName(stoneData)
})

test('charts that failed to load offer a retry', async ({ page, server, signIn }) => {
  await signIn('boss')
  for (const path of ['expected-strength', 'strength-pass-rate']) {
    await server.fail({ path: `/boss/api/v1/app/${path}`, message: 'out of order', times: 1 })
  }
  await page.getByRole('button', { name: '质量分析' }).first().click()
  const strengths = panel(page, '强度正态分布')
  const retry = page.getByRole('button', { name: '重试' })
  await expect(retry).toHaveCount(2)
  await strengths.getByRole('button', { name: '重试' }).click()
  await expect(strengths.getByText(/^合格率:\d/)).toBeVisible()
  await expect(retry).toHaveCount(0)
  await strengths.getByRole('button', { name: '30' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '40' }).click()
  await expect
    .poll(() => getQueries(server, 'strength-normal-distribution'))
    .toEqual([{ expectedStrength: '30' }, { expectedStrength: '40' }])
})

test('a chart is drawn when it comes into view or is printed', async ({ page, signIn }) => {
  await signIn('boss')
  await page.getByRole('button', { name: '销售分析' }).first().click()
  const canvases = (title: string) => panel(page, title).locator('canvas')
  await expect(canvases('新签合同数趋势与同比')).toHaveCount(1)
  await expect(panel(page, '服务半径趋势').getByText(/^今年:[\d.]+公里$/)).toBeAttached()
  await expect(canvases('服务半径趋势')).toHaveCount(0)
  await panel(page, '服务半径趋势').scrollIntoViewIfNeeded()
  await expect(canvases('服务半径趋势')).toHaveCount(1)

  await expect(canvases('待供合同方量')).toHaveCount(0)
  await page.evaluate(() => window.dispatchEvent(new Event('beforeprint')))
  await expect(canvases('待供合同方量')).toHaveCount(1)
})
