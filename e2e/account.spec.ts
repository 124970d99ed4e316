import type { Page } from '@playwright/test'
import { demoMobileNo } from '../devserver/accounts'
import { expect, test } from './fixtures'

const row = (page: Page, name: RegExp) => page.getByRole('button', { name })
const openMyPage = (page: Page) => page.getByRole('navigation').getByRole('button', { name: '我的' }).click()

test('a user can switch between their roles and plants, and signing out clears the session', async ({
  page,
  server,
  signIn,
}) => {
  const mobileNo = demoMobileNo('severalPlants')
  const users = await server.records<{ id: string; mobileNo: string }>('users')
  const rights = ['driver-login', 'fleet-login', 'boss_app_login']
  await server.change('users', users.find((user) => user.mobileNo === mobileNo)?.id ?? '', { rights })
  await signIn('severalPlants')
  await page.getByRole('button', { name: /湘湖混凝土有限公司$/ }).click()

  await openMyPage(page)
  await expect(row(page, /^切换当前角色组/)).toContainText('司机端')
  await row(page, /^切换当前角色组/).click()
  await expect(page.getByRole('main').getByRole('button')).toHaveText(['BOSS端', '车队端', '司机端当前角色'])
  await row(page, /车队端/).click()
  await expect(page.getByRole('navigation').getByRole('button')).toHaveText([/首页/, /消息/, /我的/])
  await page.reload()

  await openMyPage(page)
  await expect(row(page, /^切换当前角色组/)).toContainText('车队端')
  await row(page, /^切换当前搅拌站/).click()
  await row(page, /钱江新材搅拌站$/).click()
  await openMyPage(page)
  await expect(row(page, /^切换当前搅拌站/)).toContainText('钱江新材搅拌站')

  await row(page, /^退出登录/).click()
  await expect(page.getByText('登出成功')).toBeVisible()
  await expect(page.getByLabel('手机号')).toHaveValue(mobileNo)
  await expect(page.getByLabel('密码', { exact: true })).toHaveValue('')
  await expect(page.getByRole('navigation')).toBeHidden()
  expect(await page.evaluate(() => [localStorage.token, localStorage.tid])).toEqual([undefined, undefined])

  // Opening a screen by its URL after signing out leads to the login page.
  await Promise.all([page.waitForEvent('load'), page.goto('/#/myinfo')])
  await expect(page.getByLabel('手机号')).toHaveValue(mobileNo)

  await page.getByRole('button', { name: '《隐私政策》' }).click()
  await expect(page.getByText('我们收集您的手机号')).toBeVisible()
})
