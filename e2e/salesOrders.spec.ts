import type { Page } from '@playwright/test'
import { button } from './fields'
import { expect, test } from './fixtures'

const row = (page: Page, text: string) => page.getByRole('button').filter({ hasText: text })

test('sales orders show their trucks, and the list keeps its filter until the user returns to the home page', async ({
  page,
  signIn,
}) => {
  await signIn('dwn')
  await expect(page.getByRole('navigation')).toBeVisible()
  await page.evaluate(() => (location.hash = '#/saleorder'))
  await expect(row(page, 'XS')).toHaveCount(15)
  await button(page, '订单状态').click()
  await button(page, '已审核').click()
  await button(page, '确定').click()
  await expect(row(page, 'XS')).toHaveCount(7)
  await expect(row(page, 'XS0005')).toContainText(/预计订单金额:\s*\d+,\d{3}元/)
  await row(page, 'XS0005').click()
  await expect(page.getByRole('heading', { name: 'XS0005', level: 1 })).toBeVisible()
  await expect(page.getByText('扣款金额:–')).toBeVisible()
  await button(page, '车辆信息').first().click()
  await expect(page.getByText('车牌号:')).toBeVisible()
  await button(page, '返回').click()
  await expect(row(page, 'XS')).toHaveCount(7)
  await button(page, '返回').click()
  await page.evaluate(() => (location.hash = '#/saleorder'))
  await expect(row(page, 'XS')).toHaveCount(15)
})
