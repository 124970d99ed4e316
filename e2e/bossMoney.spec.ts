import type { Page } from '@playwright/test'
import { expect, test, type Server } from './fixtures'

const BOSS = '/boss/api/v1'

test.beforeEach(({ signIn }) => signIn('boss'))

async function openAnalysis(page: Page, analysis: string): Promise<void> {
  await page.getByRole('button', { name: analysis }).first().click()
}

function panel(page: Page, title: string) {
  return page.getByRole('region', { name: title, exact: true })
}

async function getQueries(server: Server, path: string): Promise<unknown[]> {
  const requests = await server.requests()
  return requests.filter((request) => request.path.endsWith(path)).map(({ query }) => query)
}

test('each price chart shows the areas and prices of its own material, regardless of the order of the responses', async ({
  page,
  server,
}) => {
  const charts = page.getByRole('img', { name: /\d元\/立方米$/ })
  const readAll = async () => {
    await openAnalysis(page, '行情分析')
    await expect(charts).toHaveCount(8)
    const areas = await page.getByRole('group', { name: '地区' }).allInnerTexts()
    return { areas, prices: await charts.evaluateAll((all) => all.map((chart) => chart.ariaLabel)) }
  }
  const expected = await readAll()
  expect(expected.areas.map((text) => text.replace(/\s|地区/g, '')).join()).toBe(
    '诸暨,绍兴,绍兴,诸暨,杭州,绍兴,诸暨,杭州',
  )

  await page.getByRole('button', { name: '返回' }).click()
  // The newest fault applies first, so the first request gets the longest delay and its response arrives last.
  for (let turn = 1; turn <= 8; turn += 1)
    for (const path of ['area-info', 'price-info'])
      await server.fail({ path: `${BOSS}/app/${path}`, delay: turn * 100, times: 1 })
  expect(await readAll()).toEqual(expected)

  const flyAsh = panel(page, '当地粉煤灰信息价与全国指数')
  await flyAsh.getByRole('button', { name: '杭州' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '绍兴' }).click()
  await expect.poll(() => getQueries(server, 'price-info')).toContainEqual({ area: '绍兴', materialType: '3' })
  await expect(flyAsh.getByRole('button', { name: '绍兴' })).toBeVisible()
})

test('purchases can be filtered by material, period and supplier', async ({ page, server }) => {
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

test('the profit chart shows values by month', async ({ page }) => {
  await openAnalysis(page, '盈利分析')
  await expect(page.getByText(/^账户余额$/)).toBeVisible()
  const profit = panel(page, '毛利分析')
  await profit.scrollIntoViewIfNeeded()
  await expect(profit.getByText(/^\d+月$/)).toBeVisible()
  await profit.getByRole('img').hover({ position: { x: 75, y: 80 } })
  await expect(profit.getByText(/^1月\s毛利率:[\d.]+%\s毛利:[\d,.]+万元$/)).toBeVisible()
})

test('the risk list never shows the records of one category under the titles of another', async ({ page, server }) => {
  await openAnalysis(page, '风控分析')
  const risks = panel(page, '司法风险分析')
  await risks.scrollIntoViewIfNeeded()
  await expect(risks.getByText('被上诉人 :').first()).toBeVisible()

  const path = `${BOSS}/app/risks`
  await server.fail({ path, held: true })
  await risks.getByRole('button', { name: '法律诉讼' }).click()
  await expect(risks.getByText('被上诉人 :')).toHaveCount(0)
  await server.recover()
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
