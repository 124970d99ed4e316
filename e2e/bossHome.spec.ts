import { button } from './fields'
import { expect, test } from './fixtures'

test("the chart on a boss's home screen shows the highlighted period, even after late or failed responses", async ({
  page,
  server,
  signIn,
}) => {
  // Series that the user has hidden stay hidden when the totals arrive.
  await server.fail({ path: '/boss/api/v1/app/produce-all', blocked: true, times: 1 })
  await signIn('boss')
  const chart = page.getByRole('img', { name: /生产方量$/ })
  await expect(page.getByText(/^累计实际生产方量:\d/)).toBeVisible()
  await button(page, '非泵方量').click()
  await server.clearFaultsAfterUse()
  await expect(page.locator('dl > div', { hasText: '全年销售(万元)' })).toContainText(/\d/)
  await expect(page.getByText(/^累计实际泵送方量:\d/)).toBeVisible()

  const path = '/boss/api/v1/app/produce-count'
  await server.fail({ path, blocked: true, times: 1 })
  await button(page, '昨天').click()
  await server.waitForFaults()
  await button(page, '去年').click()
  await expect(chart).toHaveAccessibleName('去年生产方量')
  await server.clearFaultsAfterUse()
  await page.waitForTimeout(500)
  await expect(chart).toHaveAccessibleName('去年生产方量')

  await server.fail({ path, message: 'out of order', times: 1 })
  await button(page, '十日').click()
  await expect(page.getByText('out of order')).toBeVisible()
  await expect(button(page, '去年')).toHaveAttribute('aria-pressed', 'true')

  await button(page, '昨天').click()
  await button(page, '行情分析').click()
  await expect(page).toHaveURL(/#\/bossanalysistemplate$/)
  await page.goBack()
  await expect(chart).toHaveAccessibleName('昨天生产方量')
})

test("the home screen of a group's boss compares the companies", async ({ page, server, signIn }) => {
  await server.fail({ path: '/user/api/v1/role-able-tenants', message: 'out of order', times: 1 })
  await signIn('groupBoss')
  await button(page, '重试').click()
  await expect(page.getByText(/^今日各商户累计总产量：[\d,]+\.\d\d 方$/)).toBeVisible()
  await expect(page.getByText('全年销售(万元)')).toBeHidden()
  await expect(button(page, '钱江新材搅拌站')).toBeVisible()
  await server.fail({ path: '/boss/api/v1/group/tenants-produce-count', blocked: true, times: 1 })
  await button(page, '今日').click()
  await server.waitForFaults()
  // A loading overlay would appear only after a delay.
  await page.waitForTimeout(500)
  await expect(page.getByText('加载中......')).toBeHidden()
  await server.clearFaultsAfterUse()
  await button(page, '去年').click()
  await button(page, '泵送量').click()
  const total = page.getByText(/^去年各商户累计总泵送量：[\d,]+\.\d\d 方$/)
  await expect(total).toBeVisible()
  // This analysis shows only the boss's own plant.
  await button(page, '行情分析').click()
  await expect(page.getByRole('heading', { name: '钱江新材搅拌站' })).toBeVisible()
  await page.goBack()
  await expect(total).toBeVisible()
})
