import type { Page } from '@playwright/test'
import { DEMO_PASSWORD, demoMobileNo } from '../devserver/accounts'
import { button, field } from './fields'
import { expect, test } from './fixtures'
const text = (page: Page, name: string) => field(page, name).getByRole('textbox')
for (const [who, how] of [['driver','slow'],['customer','slow'],['driver','refused']] as const)
test(`doubt ${who} ${how}`, async ({ page, server, request, signIn }) => {
  const reports = async () => (await server.requests()).filter(({ method, path }) => method === 'POST' && path.endsWith('/api/v1/prd-task-msg'))
  await signIn('driver')
  await page.getByRole('navigation').getByRole('button', { name: '货单' }).click()
  await page.getByRole('article').first().click()
  await button(page, '异常反馈').click()
  await text(page, '其他问题').fill('路上有积水')
  await page.waitForLoadState('networkidle')
  if (how === 'slow') {
    await server.fail({ path: '/bills/api/v1/prd-task-msg', method: 'POST', held: true })
    await button(page, '发送').click()
    await expect.poll(async () => (await reports()).length).toBe(1)
  }
  const data = { username: demoMobileNo('driver'), password: DEMO_PASSWORD, tid: '' }
  expect((await request.post('/user/api/v1/auth/token/new', { data })).ok()).toBe(true)
  if (how === 'refused') await button(page, '发送').click()
  await expect(page.getByLabel('手机号')).toBeVisible()
  await page.screenshot({ path: `/tmp/shot-${who}-${how}-login.png` })
  await server.forgetFaults()
  console.log(who, how, 'savepoint', await page.evaluate(() => localStorage.getItem('savepoint')))
  await signIn(who)
  if (who === 'customer') {
    await expect(page).toHaveURL(/#\/homepagecustomer$/)
    await page.waitForTimeout(500)
    console.log('left', await page.evaluate(() => localStorage.getItem('savepoint')), await page.locator('.van-dialog').count())
    return
  }
  await expect(text(page, '其他问题')).toHaveValue('路上有积水')
  await button(page, '发送').click()
  await page.waitForTimeout(1500)
  console.log(who, how, 'asked', await page.getByText('上次提交没有收到回复').isVisible(), 'reports', (await reports()).length)
})
