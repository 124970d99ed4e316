import type { APIRequestContext, Page } from '@playwright/test'
import { DEMO_PASSWORD, demoMobileNo, type DemoRole } from '../devserver/accounts'
import { expect, openApp, test } from './fixtures'

const navigation = (page: Page) => page.getByRole('navigation')
const tab = (page: Page, name: string) => navigation(page).getByRole('button', { name })
const loginButton = (page: Page) => page.getByRole('button', { name: '登录', exact: true })
const OTHER_DEVICE = '您的帐号已经在其他设备登录'

/** Waits for this page's responses, then signs the user in on another phone, which ends the session here. */
async function signInElsewhere(page: Page, request: APIRequestContext, role: DemoRole): Promise<void> {
  await page.waitForLoadState('networkidle')
  const data = { username: demoMobileNo(role), password: DEMO_PASSWORD, tid: '' }
  expect((await request.post('/user/api/v1/auth/token/new', { data })).ok()).toBe(true)
}

test('two tabs of one user share a session, and two users keep separate sessions', async ({
  page,
  context,
  server,
  signIn,
}) => {
  await signIn('severalPlants')
  await page.getByRole('button', { name: /湘湖混凝土有限公司$/ }).click()
  await expect(navigation(page)).toBeVisible()
  const second = await context.newPage()
  await openApp(second)
  await expect(navigation(second)).toBeVisible()
  for (const browserTab of [page, second, page]) {
    await browserTab.bringToFront()
    await tab(browserTab, '我的').click()
    await expect(browserTab.getByText('调度端')).toBeVisible()
    await tab(browserTab, '首页').click()
    await expect(browserTab).toHaveURL(/#\/homepage$/)
  }

  // A browser that restores its tabs loads them all at once.
  await server.fail({ path: '/user/api/v1/auth/token/new', delay: 100 })
  await Promise.all([page.reload(), second.reload()])
  for (const browserTab of [page, second]) await expect(navigation(browserTab)).toBeVisible()
  await server.clearFaultsAfterUse()
  // If only one tab reloads, it gets a new token, and the other tab continues with that token.
  await second.reload()
  await expect(navigation(second)).toBeVisible()

  // Then two users share the browser: a boss on the second tab, and a dispatcher, who switches plants, on the first.
  await second.bringToFront()
  await tab(second, '我的').click()
  await second.getByRole('button', { name: /^退出登录/ }).click()
  // Signing out in one tab signs out all tabs.
  await expect(loginButton(page)).toBeVisible()
  await page.bringToFront()
  await signIn('severalPlants')
  await page.getByRole('button', { name: /湘湖混凝土有限公司$/ }).click()
  await expect(navigation(page)).toBeVisible()
  await second.bringToFront()
  await second.getByLabel('手机号').fill(demoMobileNo('boss'))
  await second.getByLabel('密码', { exact: true }).fill(DEMO_PASSWORD)
  await loginButton(second).click()
  await expect(navigation(second)).toBeVisible()
  await page.bringToFront()
  const bossTabs = await navigation(second).getByRole('button').allTextContents()
  await tab(page, '我的').click()
  await page.getByRole('button', { name: /^切换当前搅拌站/ }).click()
  await page.getByRole('button', { name: /钱江新材搅拌站$/ }).click()
  await tab(page, '我的').click()
  await expect(page.getByRole('button', { name: /^切换当前搅拌站/ })).toContainText('钱江新材搅拌站')
  await expect(page.getByText('调度端')).toBeVisible()
  await page.getByRole('button', { name: /^退出登录/ }).click()
  await expect(loginButton(page)).toBeVisible()
  await second.reload()
  await expect(navigation(second).getByRole('button')).toHaveText(bossTabs)
})

test('signing in on another device ends the session in all tabs with an explanation', async ({
  page,
  context,
  request,
  signIn,
}) => {
  await signIn('scheduler')
  await expect(navigation(page)).toBeVisible()
  const second = await context.newPage()
  await openApp(second)
  await expect(navigation(second)).toBeVisible()
  await signInElsewhere(second, request, 'scheduler')
  await tab(second, '我的').click()
  for (const browserTab of [second, page]) await expect(browserTab.getByText(OTHER_DEVICE)).toBeVisible()
})

test('the end of a session on a shared phone clears the push alias, tags and badge', async ({
  page,
  request,
  signIn,
}) => {
  const getPhoneState = () => page.evaluate(() => ({ ...window.__phone__?.state }))
  await openApp(page, '/?phone=android')
  await signIn('driver')
  await expect(navigation(page)).toBeVisible()
  await expect.poll(async () => (await getPhoneState()).alias).not.toBe('')
  const { alias } = await getPhoneState()

  await signInElsewhere(page, request, 'driver')
  await tab(page, '货单').click()
  await expect(page.getByText(OTHER_DEVICE)).toBeVisible()
  await expect(loginButton(page)).toBeVisible()
  await expect.poll(getPhoneState).toMatchObject({ alias: '', tags: [], badge: 0 })

  await signIn('customer')
  await expect(navigation(page)).toBeVisible()
  await expect.poll(async () => (await getPhoneState()).alias).toMatch(/./)
  expect((await getPhoneState()).alias).not.toBe(alias)
})

for (const [role, button] of [
  ['purchase', '采购审核'],
  ['equipment', '维修管理'],
] as const) {
  test(`the ${role} role is sent to the login page if a pqe service reports that the session has ended`, async ({
    page,
    request,
    signIn,
  }) => {
    await openApp(page, '/?phone=android')
    await signIn(role)
    await expect(navigation(page)).toBeVisible()
    await signInElsewhere(page, request, role)
    await page.getByRole('button', { name: button }).click()
    await expect(page.getByText(OTHER_DEVICE)).toBeVisible()
    await expect(loginButton(page)).toBeVisible()
  })
}

test('after the user has switched plants in one tab, another tab tells them before it reloads', async ({
  page,
  context,
  signIn,
}) => {
  const tab = (target: Page, name: string) => target.getByRole('navigation').getByRole('button', { name })
  await signIn('severalPlants')
  await page.getByRole('button', { name: /湘湖混凝土有限公司$/ }).click()
  await expect(page.getByRole('navigation')).toBeVisible()
  const second = await context.newPage()
  await openApp(second)
  await tab(second, '我的').click()
  await second.getByRole('button', { name: /^切换当前搅拌站/ }).click()
  await second.getByRole('button', { name: /钱江新材搅拌站$/ }).click()
  await expect(tab(second, '我的')).toBeVisible()

  await page.bringToFront()
  await page.getByRole('button', { name: '生产计划' }).click()
  await expect(page.getByText('您已在其他窗口切换搅拌站')).toBeVisible()
  await page.getByRole('button', { name: '确认', exact: true }).click()
  await tab(page, '我的').click()
  await expect(page.getByRole('button', { name: /^切换当前搅拌站/ })).toContainText('钱江新材搅拌站')
})
