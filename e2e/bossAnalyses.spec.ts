import type { Page } from '@playwright/test'
import { demoMobileNo } from '../devserver/accounts'
import { expect, test, type Server } from './fixtures'

const panel = (page: Page, title: string) => page.getByRole('region', { name: title, exact: true })

async function openAnalysis(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name }).first().click()
}

/** Returns the queries of all requests whose path ends like this. */
async function getQueries(server: Server, path: string) {
  return (await server.requests()).filter((request) => request.path.endsWith(path)).map(({ query }) => query)
}

test('a boss sees only analyses that they have rights to, and the data of a material loads when selected', async ({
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
  // The last of these rights opens two analyses of the group: 生产分析 and 销售分析.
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
  await openAnalysis(page, '质量分析')
  const rates = panel(page, '原材料合格率')
  const tab = (name: string) => rates.getByRole('button', { name, exact: true })
  const chart = rates.getByRole('img')
  await expect(chart).toHaveAccessibleName(/合格率:[\d.]+%$/)
  const cementData = String(await chart.getAttribute('aria-label'))

  // The response for sand arrives after the user has switched to stones. It must not replace the data of stones.
  const path = '/boss/api/v1/app/material-pass-rate'
  await server.fail({ path, blocked: true, times: 1 })
  await tab('砂').click()
  await expect(rates.getByText('加载中')).toBeVisible()
  await server.waitForFaults()
  await tab('石子').click()
  await expect(chart).not.toHaveAccessibleName(cementData)
  const stoneData = String(await chart.getAttribute('aria-label'))
  await server.clearFaultsAfterUse()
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
  await openAnalysis(page, '质量分析')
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
  await openAnalysis(page, '销售分析')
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

test('each price chart shows the areas and prices of its material, regardless of the order of responses', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('boss')
  const charts = page.getByRole('img', { name: /\d元\/立方米$/ })
  const readAll = async () => {
    await openAnalysis(page, '行情分析')
    await expect(charts).toHaveCount(8)
    const areas = await page.getByRole('group', { name: '地区' }).allInnerTexts()
    return { areas, prices: await charts.evaluateAll((all) => all.map((chart) => chart.ariaLabel)) }
  }
  const expected = await readAll()
  // On the local server, the areas that have prices depend on the material.
  expect(expected.areas.map((text) => text.replace(/\s|地区/g, '')).join()).toBe(
    '诸暨,绍兴,绍兴,诸暨,杭州,绍兴,诸暨,杭州',
  )

  await page.getByRole('button', { name: '返回' }).click()
  // The newest fault applies first, so the first request gets the longest delay and its response arrives last.
  for (let turn = 1; turn <= 8; turn += 1)
    for (const path of ['area-info', 'price-info'])
      await server.fail({ path: `/boss/api/v1/app/${path}`, delay: turn * 100, times: 1 })
  expect(await readAll()).toEqual(expected)

  const flyAsh = panel(page, '当地粉煤灰信息价与全国指数')
  await flyAsh.getByRole('button', { name: '杭州' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '绍兴' }).click()
  await expect.poll(() => getQueries(server, 'price-info')).toContainEqual({ area: '绍兴', materialType: '3' })
  await expect(flyAsh.getByRole('button', { name: '绍兴' })).toBeVisible()
})

test('purchases can be filtered by material, period and supplier', async ({ page, server, signIn }) => {
  await signIn('boss')
  await openAnalysis(page, '采购分析')
  const purchases = panel(page, '原材料应付与实付走势')
  await expect(purchases.getByText(/^采购额\(应付\):[\d,.]+万元$/)).toBeVisible()
  await purchases.getByRole('button', { name: '全部' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '富阳砂石码头' }).click()
  await purchases.getByRole('button', { name: '砂', exact: true }).click()
  await purchases.getByRole('button', { name: '十日' }).click()
  await expect(purchases.getByText(/^\d+号$/)).toBeVisible()
  const queries = await getQueries(server, 'purchase-count')
  expect([queries[0], queries.at(-1)]).toEqual([
    { timeLimit: 'thisYear', materialType: '1', supplier: '' },
    { timeLimit: 'tenDays', materialType: '5', supplier: '富阳砂石码头' },
  ])

  const suppliers = panel(page, '原材料厂商占比')
  await expect(suppliers.getByRole('button', { name: '今年' })).toHaveAttribute('aria-pressed', 'true')
  await suppliers.getByRole('button', { name: '外加剂' }).click()
  await expect(suppliers.getByText('暂无数据')).toBeVisible()
  await suppliers.getByRole('button', { name: '石子' }).click()
  await expect(suppliers.getByText('暂无数据')).toBeHidden()
})

test('the profit chart shows values by month', async ({ page, signIn }) => {
  await signIn('boss')
  await openAnalysis(page, '盈利分析')
  await expect(page.getByText(/^账户余额$/)).toBeVisible()
  const profit = panel(page, '毛利分析')
  await profit.scrollIntoViewIfNeeded()
  await expect(profit.getByText(/^\d+月$/)).toBeVisible()
  await profit.getByRole('img').hover({ position: { x: 75, y: 80 } })
  await expect(profit.getByText(/^1月\s毛利率:[\d.]+%\s毛利:[\d,.]+万元$/)).toBeVisible()
})

test('the risk list never shows the records of one category under the titles of another', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('boss')
  await openAnalysis(page, '风控分析')
  const risks = panel(page, '司法风险分析')
  await risks.scrollIntoViewIfNeeded()
  await expect(risks.getByText('被上诉人 :').first()).toBeVisible()

  const path = '/boss/api/v1/app/risks'
  await server.fail({ path, blocked: true })
  await risks.getByRole('button', { name: '法律诉讼' }).click()
  await expect(risks.getByText('被上诉人 :')).toHaveCount(0)
  await server.clearFaultsAfterUse()
  await expect(risks.getByText('原告 :').first()).toBeVisible()

  await server.fail({ path, message: 'out of order', times: 1 })
  await risks.getByRole('button', { name: '法院公告' }).click()
  await expect(page.getByText('out of order')).toBeVisible()
  await expect(risks.getByRole('button', { name: '法律诉讼' })).toHaveAttribute('aria-pressed', 'true')
  await expect(risks.getByText('原告 :').first()).toBeVisible()

  await risks.getByRole('button', { name: '立案信息' }).click()
  await expect(risks.getByText('暂无立案信息')).toBeVisible()
  await expect(panel(page, '经营风险分析').getByText('处罚决定日期 :').first()).toBeVisible()
})
