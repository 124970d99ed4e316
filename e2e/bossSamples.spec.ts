import type { Page } from '@playwright/test'
import { button } from './fields'
import { expect, openApp, switchEdition, test } from './fixtures'

const chart = (page: Page, title: string) => page.getByRole('img', { name: title })

async function visitBossEdition(page: Page): Promise<void> {
  await switchEdition(page, 'Boss')
  await openApp(page)
  await button(page, '访客登录').click()
}

const DASHBOARDS = {
  销售分析: '新签合同数趋势与同比',
  生产分析: '产量跟踪对比',
  质量分析: '强度正态分布图',
  采购分析: '应付与实付走势',
  风控分析: '应收与实收走势',
  盈利分析: '应收应付分析',
  行情分析: '当地商砼信息价与全国指数',
  人力资源: '员工人数走势',
}

test('a visitor can open all eight analyses without any request to a server', async ({ page, server }) => {
  await visitBossEdition(page)
  for (const [title, chartTitle] of Object.entries(DASHBOARDS)) {
    await button(page, title).click()
    await expect(page.getByRole('banner').getByText(title)).toBeVisible()
    await expect(chart(page, chartTitle)).toBeVisible()
    await button(page, '返回').click()
  }
  expect(await server.requests()).toEqual([])
})

test('sample data depends only on the selected company and period', async ({ page }) => {
  await page.clock.setFixedTime('2020-05-20T12:00:00+08:00')
  await visitBossEdition(page)
  await button(page, '采购分析').click()
  const accounts = page.getByRole('region', { name: '应付与实付走势' })
  const amount = accounts.getByText(/^采购额\(应付\):[\d,]+\.\d\d万元$/)
  const totalAmount = await amount.textContent()

  await accounts.getByRole('button', { name: '全部' }).click()
  await button(page, '甲公司').click()
  await expect(amount).not.toHaveText(String(totalAmount))
  await accounts.getByRole('button', { name: '十日' }).click()
  await expect(accounts.getByText('20号', { exact: true })).toBeVisible()
  await accounts.getByRole('button', { name: '今年' }).click()
  await accounts.getByRole('button', { name: '甲公司' }).click()
  await button(page, '全部').last().click()
  await expect(amount).toHaveText(String(totalAmount))

  await button(page, '返回').click()
  await button(page, '风控分析').click()
  const debts = chart(page, '欠款客户排行')
  // The chart is drawn only once it is in view.
  await expect(async () => {
    for (const x of [150, 160]) await debts.hover({ position: { x, y: 25 } })
    await expect(page.getByText('壬公司: 612.8万元')).toBeVisible({ timeout: 1000 })
  }).toPass()
})
