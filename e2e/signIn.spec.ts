import type { APIRequestContext, Page } from '@playwright/test'
import { demoMobileNo, DEMO_PASSWORD } from '../devserver/accounts'
import { expect, openApp, test } from './fixtures'
import { enlargeText, findTextProblems } from './largeText'

const loginButton = (page: Page) => page.getByRole('button', { name: '登录', exact: true })
const navigation = (page: Page) => page.getByRole('navigation')
const getStored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key)

/** Returns a function that reads the CAPTCHA from the text that the page draws. */
async function watchCaptcha(page: Page): Promise<() => Promise<string>> {
  await page.addInitScript(() => {
    const drawn: string[] = []
    const { fillText } = CanvasRenderingContext2D.prototype
    CanvasRenderingContext2D.prototype.fillText = function (text, x, y) {
      drawn.push(text)
      fillText.call(this, text, x, y)
    }
    Object.assign(window, { drawn })
  })
  return () => page.evaluate(() => (window as unknown as { drawn: string[] }).drawn.slice(-4).join(''))
}

test('signing in requires accepting the terms, which is possible even with the largest text size', async ({
  page,
  signIn,
}) => {
  await enlargeText(page, 2)
  await page.goto('/')
  const dialog = page.getByRole('dialog', { name: '服务协议和隐私政策' })
  await dialog.getByRole('button', { name: '暂不使用' }).click()
  await signIn('scheduler')
  await expect(page.getByText('请阅读并同意服务协议和隐私政策')).toBeVisible()

  await page.reload()
  await dialog.getByRole('button', { name: '同意', exact: true }).click()
  await expect(page.getByLabel('手机号')).toBeFocused()
  await page.reload()
  await expect(loginButton(page)).toBeVisible()
  await expect(dialog).toBeHidden()
  await signIn('scheduler')
  await expect(navigation(page)).toBeVisible()
})

test('with the largest text size, users can read the phone number that they choose from the list', async ({ page }) => {
  await enlargeText(page, 2)
  await page.addInitScript(() => localStorage.setItem('phoneNumberHistory', '{"number":["13800000001"]}'))
  await openApp(page)
  await page.getByRole('button', { name: '历史账号' }).click()
  await expect(page.getByRole('button', { name: '移除 13800000001' })).toBeInViewport({ ratio: 0.9 })
  await page.getByRole('button', { name: '13800000001', exact: true }).click()
  await expect(page.getByLabel('手机号')).toHaveValue('13800000001')
  expect(await findTextProblems(page)).toEqual([])
})

test('the CAPTCHA is required after a wrong password', async ({ page, server, signIn }) => {
  const readCaptcha = await watchCaptcha(page)
  await server.fail({ path: '/user/api/v1/auth/token/new', blocked: true })
  await signIn('scheduler', 'wrong')
  await server.waitForFaults()
  // Other links must not work during the request. Otherwise its late response would close the next screen.
  await page.getByText('点击注册').click({ force: true })
  await server.clearFaultsAfterUse()
  await expect(page.getByText('手机号或密码错误')).toBeVisible()
  await expect(page).toHaveURL(/#\/pwdlogin$/)
  const captcha = page.getByLabel('图形验证码')
  await captcha.fill('----')
  await signIn('scheduler')
  await expect(page.getByText('验证码错误')).toBeVisible()
  expect((await server.requests()).filter(({ path }) => path.includes('/auth/token'))).toHaveLength(1)

  await captcha.fill(await readCaptcha())
  // After a gateway timeout the CAPTCHA stays valid, because the server has not refused the sign-in.
  await server.fail({ path: '/user/api/v1/auth/token/new', status: 504 })
  await signIn('scheduler', 'wrong')
  await expect(page.getByText('服务器访问异常')).toBeVisible()
  await expect(captcha).not.toHaveValue('')
  await server.clearFaultsAfterUse()
  await signIn('scheduler', 'wrong')
  await expect(captcha).toHaveValue('')
  // The first tap selects the wrong password, so that the new one replaces it.
  await page.getByLabel('密码', { exact: true }).click()
  await page.keyboard.type(DEMO_PASSWORD)
  await page.getByRole('button', { name: '换一张' }).click()
  await captcha.fill((await readCaptcha()).toLowerCase())
  await captcha.press('Enter')
  await expect(navigation(page)).toBeVisible()
})

test('a user can sign in to a locked account with its unlock code, even with the largest text size', async ({
  page,
  request,
  signIn,
}) => {
  await enlargeText(page, 2)
  await lockAccount(request, demoMobileNo('driver'), 'open sesame')
  const readCaptcha = await watchCaptcha(page)
  await signIn('driver')
  await expect(page.getByText('此号码被锁定, 请用解锁码登录')).toBeVisible()
  await page.getByLabel('解锁码').fill('open sesame')
  await page.getByLabel('图形验证码').fill(await readCaptcha())
  await loginButton(page).click()
  await expect(navigation(page)).toBeVisible()
})

async function lockAccount(request: APIRequestContext, username: string, unlockCode: string): Promise<void> {
  const requestToken = (password: string) =>
    request.post('/user/api/v1/auth/token/new', { data: { username, password, tid: '' } })
  const { token, accountOID } = await (await requestToken(DEMO_PASSWORD)).json()
  await request.put(`/user/api/v1/users/${accountOID}/actions/update-password/new`, {
    headers: { Authorization: `Bearer ${token}` },
    data: { oldPassword: DEMO_PASSWORD, password: DEMO_PASSWORD, unlockCode },
  })
  for (let attempt = 1; attempt <= 5; attempt += 1) await requestToken('wrong')
}

test('signing in with an SMS code leads to the page for setting a password, even with the largest text size', async ({
  page,
  server,
}) => {
  await enlargeText(page, 2)
  await openApp(page)
  await page.getByRole('button', { name: '使用验证码登录' }).click()
  const sendCodeButton = page.getByRole('button', { name: '获取验证码' })
  await page.getByLabel('手机号').fill('1380')
  await sendCodeButton.click()
  await expect(page.getByText('手机号码有误，请重填')).toBeVisible()

  await page.getByLabel('手机号').fill(demoMobileNo('customer'))
  await sendCodeButton.click()
  await expect(page.getByRole('button', { name: /^\d+s后重新发送$/ })).toBeDisabled()
  await page.getByLabel('验证码').fill('000000')
  await loginButton(page).click()
  await expect(page.getByText('验证码错误')).toBeVisible()
  // Unlike a refused password, a refused SMS code does not require the CAPTCHA.
  await page.getByRole('button', { name: '使用密码登录' }).click()
  await expect(page.getByLabel('图形验证码')).toBeHidden()
  await page.getByRole('button', { name: '使用验证码登录' }).click()
  await page.getByLabel('验证码').fill(await server.smsCode(demoMobileNo('customer')))
  await loginButton(page).click()
  await expect(page).toHaveURL(/#\/setpwd$/)
})

test('a user with several plants can open and switch between those that allow access', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('severalPlants')
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByLabel('密码', { exact: true })).toHaveValue('')
  await signIn('severalPlants')
  await page.getByRole('button', { name: /BOSS系统$/ }).click()
  await expect(page.getByText('不能访问BOSS系统，请前往合适域名')).toBeVisible()
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByRole('button', { name: /钱江新材搅拌站$/ }).click()
  await expect(navigation(page)).toBeVisible()
  await page.reload()
  await expect(navigation(page)).toBeVisible()
  expect(await getStored(page, 'tname')).toBe('钱江新材搅拌站')

  await page.evaluate(() => (location.hash = '#/changetenantformyinfo'))
  await server.fail({ path: '/user/api/v1/auth/token/new', message: 'tenant access denied', times: 1 })
  await page.getByRole('button', { name: /湘湖混凝土有限公司$/ }).click()
  await expect(page.getByText('无权访问当前厂家，请重新登录')).toBeVisible()
  await expect(page.locator('[aria-current=true]')).toHaveText(/钱江新材搅拌站$/)
  await page.getByRole('button', { name: /湘湖混凝土有限公司$/ }).click()
  await expect(navigation(page)).toBeVisible()
  expect(await getStored(page, 'tname')).toBe('湘湖混凝土有限公司')
})

test('going back while a plant opens cancels the sign-in, but not a later switch to another plant', async ({
  page,
  server,
  signIn,
}) => {
  const password = page.getByLabel('密码', { exact: true })
  const plant = page.getByRole('button', { name: /钱江新材搅拌站$/ })
  const pressBack = () => page.evaluate(() => window.__phone__?.pressBack())
  await openApp(page, '/?phone=android')
  await page.getByLabel('记住账号').uncheck()
  await signIn('severalPlants')
  await expect(plant).toBeVisible()
  await server.fail({ path: '/user/api/v1/auth/token/new', blocked: true })
  await plant.click()
  await server.waitForFaults()
  await pressBack()
  await expect(password).toHaveValue('')
  await expect(page.getByLabel('手机号')).toHaveValue(demoMobileNo('severalPlants'))
  await server.clearFaultsAfterUse()
  expect(await getStored(page, 'token')).toBeNull()
  expect(await getStored(page, 'phoneNumber')).toBeNull()

  await signIn('severalPlants')
  await plant.click()
  await expect(navigation(page)).toBeVisible()
  // After the sign-in, the login page is not in the history.
  await page.goBack()
  await expect(page).toHaveURL('about:blank')
  await page.goForward()
  await expect(navigation(page)).toBeVisible()

  // While the next plant opens, the user cannot go back to the previous one.
  await navigation(page).getByRole('button', { name: '我的' }).click()
  await page.getByRole('button', { name: /^切换当前搅拌站/ }).click()
  const next = page.getByRole('button', { name: /湘湖混凝土有限公司$/ })
  await server.fail({ path: '/user/api/v1/auth/token/new', blocked: true })
  await next.click()
  await server.waitForFaults()
  await pressBack()
  await expect(next).toBeVisible()
  await server.clearFaultsAfterUse()
  await expect(navigation(page)).toBeVisible()
  expect(await getStored(page, 'tname')).toBe('湘湖混凝土有限公司')
})

test('on a phone, a plant cannot be opened if its own version of the app fails to download', async ({
  page,
  server,
  signIn,
}) => {
  const plants = await server.records<{ tid: string; name: string }>('tenants')
  const boss = plants.find(({ name }) => name === 'BOSS系统')
  await server.change('tenants', boss?.tid ?? '', { updateUrl: 'https://bundles.example/boss' })
  await openApp(page, '/?phone=android&bundle=none')
  await signIn('severalPlants')
  const refusal = page.getByText('暂时不能访问BOSS系统，请稍后再试')
  await page.getByRole('button', { name: /BOSS系统$/ }).click()
  await expect(refusal).toBeVisible()
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByRole('button', { name: /钱江新材搅拌站$/ }).click()

  const myPage = navigation(page).getByRole('button', { name: '我的' })
  await myPage.click()
  await page.getByRole('button', { name: /^切换当前搅拌站/ }).click()
  await page.getByRole('button', { name: /BOSS系统$/ }).click()
  await expect(refusal).toBeVisible()
  await page.reload()
  await myPage.click()
  await expect(page.getByRole('button', { name: /^切换当前搅拌站/ })).toContainText('钱江新材搅拌站')
})

test('a user without a plant starts at their account page', async ({ page, signIn }) => {
  await signIn('noPlant')
  await expect(page).toHaveURL(/#\/myaccountinfo$/)
})

test('a user without access stays on the login page, and no token is stored', async ({ page, server, signIn }) => {
  await signIn('noRights')
  await expect(page.getByText('您没有权限登录!')).toBeVisible()
  await expect(loginButton(page)).toBeEnabled()
  await expect(page.getByLabel('密码', { exact: true })).toHaveValue('')
  expect(await getStored(page, 'token')).toBeNull()

  const [plant] = await server.records<{ tid: string; name: string }>('tenants')
  await server.change('tenants', plant?.tid ?? '', { appAccessablePlatform: 'BOSSAPP_LOGIN_NEW' })
  await signIn('driver')
  await expect(page.getByText(`不能访问${plant?.name}，请前往合适域名`)).toBeVisible()
  await expect(loginButton(page)).toBeEnabled()
  expect(await getStored(page, 'token')).toBeNull()
})
