import type { Page } from '@playwright/test'
import { demoMobileNo } from '../devserver/accounts'
import { enforceContentPolicy, expect, openApp, test, type Server } from './fixtures'

const GATEWAYS = /\/(user|admin|base|ibase|bills|boss|learn|cube-three|warehouse)\/api\//

for (const [device, width] of [
  ['a phone', 375],
  ['a desktop', 1440],
] as const) {
  test(`on ${device}, the login page has no layout shifts`, async ({ page }) => {
    await page.setViewportSize({ width, height: 667 })
    await page.addInitScript(() => {
      const shifts: unknown[] = []
      new PerformanceObserver((list) => shifts.push(...list.getEntries())).observe({ type: 'layout-shift' })
      Object.assign(window, { shifts })
    })
    await openApp(page)
    await page.waitForLoadState('networkidle')
    expect(await page.evaluate(() => (window as unknown as { shifts: unknown[] }).shifts)).toEqual([])
  })
}

test('the first start shows the login page without any request to the gateways', async ({ page }) => {
  const requests: string[] = []
  page.on('request', (request) => void (GATEWAYS.test(request.url()) && requests.push(request.url())))
  await page.goto('/')
  await expect(page.getByText('服务协议和隐私政策', { exact: true })).toBeVisible()
  // The font size depends on the width of the screen.
  await expect(page.locator('html')).toHaveCSS('font-size', /^14\.4/)
  expect(requests).toEqual([])
})

test('the app works with the strictest Content-Security-Policy', async ({ page, signIn }) => {
  await enforceContentPolicy(page)
  const violations: string[] = []
  page.on('console', (message) => void (/Security Policy/.test(message.text()) && violations.push(message.text())))
  await openApp(page)
  await signIn('customer')
  await expect(page.locator('.leaflet-marker-icon svg').first()).toBeVisible()
  // For a returning user, the page preloads the rest of the app.
  await page.reload()
  await expect(page.locator('link[rel=modulepreload][href*=fullApp]').first()).toBeAttached()
  await expect(page.locator('.leaflet-marker-icon svg').first()).toBeVisible()
  expect(violations).toEqual([])
})

test('the first screen waits neither for the names of the pouring methods nor for the list of projects', async ({
  page,
  server,
  signIn,
}) => {
  const countOrderRequests = async () =>
    (await server.requests()).filter(({ path }) => /prd-task-worker-manager/.test(path)).length
  await signIn('customer')
  await expect.poll(countOrderRequests).toBe(1)
  for (const path of ['/ibase/api/v1/code-refer', '/bills/api/v1/construction-manager-contract']) {
    await server.fail({ path, delay: 60_000 })
  }
  await page.reload()
  await expect(page.getByRole('navigation')).toBeVisible()
  await expect.poll(countOrderRequests).toBe(2)
})

test('the pictures of the first screen need no requests of their own', async ({ page, signIn }) => {
  const requests: string[] = []
  page.on('request', (request) => void (/\/imgs\/.*(home|boss)/.test(request.url()) && requests.push(request.url())))
  await signIn('scheduler')
  const picture = page.getByRole('button', { name: '生产计划' }).locator('img')
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
  expect(requests).toEqual([])
})

test('a session survives a reload and ends when it expires', async ({ page, signIn }) => {
  await signIn('scheduler')
  const navigation = page.getByRole('navigation')
  await expect(navigation.getByRole('button')).toHaveText(['首页', '泵送派单', /消息/, '我的'])
  await expect(navigation.getByRole('button', { name: /消息/ }).locator('b')).toHaveText(/\d/)
  await page.reload()
  await expect(page.getByText('登录成功')).toBeVisible()
  await expect(navigation).toBeVisible()

  await page.evaluate(() => localStorage.setItem('expire', '2020-01-01T00:00:00+08:00'))
  await page.reload()
  await expect(page.getByRole('button', { name: '登录', exact: true })).toBeVisible()
  await expect(page.getByLabel('手机号')).toHaveValue(demoMobileNo('scheduler'))
  expect(await page.evaluate(() => localStorage.getItem('token'))).toBeNull()
  const reason = page.getByText('登录已过期，请重新登录')
  await expect(reason).toBeVisible()
  // The phone may stop the app before the user looks at it.
  await page.goto('/?restarted')
  await expect(page.getByRole('button', { name: '登录', exact: true })).toBeVisible()
  await page.clock.fastForward(60_000)
  await expect(reason).toBeVisible()
  await page.getByLabel('密码', { exact: true }).click()
  await expect(reason).toBeHidden()
})

test('the order of the rights determines the initial role group, and a selected one survives a reload', async ({
  page,
  signIn,
}) => {
  await signIn('driverAndCustomer')
  const buttons = page.getByRole('navigation').getByRole('button')
  await expect(buttons).toHaveText(['首页', '货单', '辅助单', /消息/, '我的'])
  await page.evaluate(() => localStorage.setItem('roleGroup', 'customer'))
  await page.reload()
  await expect(buttons).toHaveText(['首页', '订单', '货单', /消息/, '我的'])
})

test('the app says why the server is unreachable, and retries each minute', async ({ page, server, signIn }) => {
  await signIn('scheduler')
  await expect(page.getByRole('navigation')).toBeVisible()
  await server.fail({ path: '/user/api/v1/auth/token/new', lost: true })
  await page.reload()
  await expect(page.getByRole('heading', { name: '网络请求失败' })).toBeVisible()
  await expect(page.getByRole('main').getByText('网络异常,请检查网络')).toBeVisible()
  await expect(page.getByRole('navigation')).toBeHidden()
  // The picture is inlined, because it could not be loaded without a connection.
  const picture = page.getByRole('main').locator('img')
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)

  await server.fail({ path: '/user/api/v1/auth/token/new', status: 503 })
  await page.getByRole('button', { name: '重试' }).click()
  await server.waitForFaults()
  await expect(page.getByRole('button', { name: '重试' })).toBeEnabled()
  await expect(page.getByRole('main').getByText('服务器访问异常')).toBeVisible()
  await server.clearFaults()
  await page.clock.fastForward(60_000)
  await expect(page.getByRole('navigation')).toBeVisible()
})

/** Makes a script fail until the page reloads, as in browsers that cache the failure. */
async function failScript(page: Page, script: RegExp): Promise<void> {
  let failed = false
  let hasReloaded = false
  page.on('request', (request) => void (hasReloaded ||= failed && request.isNavigationRequest()))
  await page.route(script, (route) => {
    if (hasReloaded) return route.continue()
    failed = true
    return route.abort()
  })
}

test('a start can be retried after its scripts failed to load', async ({ page, signIn }) => {
  await failScript(page, /\/assets\/index.*js/)
  await openApp(page)
  await page.getByRole('link', { name: '重试' }).click()
  await signIn('scheduler')
  await expect(page.getByRole('navigation')).toBeVisible()

  await failScript(page, /\/assets\/fullApp/)
  await page.reload()
  await expect(page.getByRole('main').getByText('网络异常,请检查网络')).toBeVisible()
  await page.getByRole('button', { name: '重试' }).click()
  await expect(page.getByRole('navigation')).toBeVisible()
})

test('the main stylesheet is requested again if it fails to load', async ({ page }) => {
  await page.route(/\/assets\/index[^?]*\.css$/, (route) => route.abort())
  await openApp(page)
  await expect(page.locator('body')).toHaveCSS('margin-top', '0px')
})

test('a user who starts typing offline can sign in once the connection is back', async ({ page, context, signIn }) => {
  await openApp(page)
  await context.setOffline(true)
  const failedRequest = page.waitForEvent('requestfailed', (request) => /\.js$/.test(request.url()))
  await page.getByLabel('手机号').fill('138')
  await failedRequest
  await context.setOffline(false)
  await signIn('scheduler')
  await expect(page.getByRole('navigation')).toBeVisible()
})

test('a screen whose chunk failed to load can be opened once the connection is back', async ({
  page,
  context,
  signIn,
}) => {
  await signIn('customer')
  await expect(page).toHaveURL(/#\/homepage/)
  await failScript(page, /\/assets\/KroWaybillList/)
  await context.setOffline(true)
  const waybills = page.getByRole('navigation').getByRole('button', { name: '货单' })
  await waybills.click()
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await expect(waybills).not.toHaveAttribute('aria-current')

  await context.setOffline(false)
  await waybills.click()
  await expect(page).toHaveURL(/#\/waybilllist$/)
  await expect(waybills).toHaveAttribute('aria-current', 'page')
})

/** Starts a request that stays in flight, then opens a screen whose chunk fails to load. */
async function failScreenWhileSending(page: Page, server: Server): Promise<void> {
  const tab = (name: string) => page.getByRole('navigation').getByRole('button', { name })
  await tab('消息').click()
  await server.fail({ path: '/ibase/api/v1/prd-task-msg/process', blocked: true })
  await page.getByRole('button', { name: '消息确认' }).first().click()
  await server.waitForFaults()
  await failScript(page, /\/assets\/KroWaybillList/)
  await tab('货单').click()
  await expect(page.getByRole('progressbar', { name: '加载中' })).toBeVisible()
}

test('requests in flight finish before a failed chunk reloads the page', async ({ page, server, signIn }) => {
  await signIn('customer')
  await failScreenWhileSending(page, server)
  const response = page.waitForResponse((reply) => reply.url().includes('/prd-task-msg/process'))
  await server.clearFaults()
  expect((await response).status()).toBe(200)
  await expect(page).toHaveURL(/#\/waybilllist$/)
})

test('no network error appears after the user has left the screen whose chunk failed to load', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('customer')
  await failScreenWhileSending(page, server)
  const response = page.waitForResponse((reply) => reply.url().includes('/prd-task-msg/process'))
  await page.getByRole('button', { name: '我的', exact: true }).click()
  await expect(page).toHaveURL(/#\/myinfo$/)
  await server.clearFaults()
  await response
  // The app would reload or report the error within this time after the response.
  await page.waitForTimeout(3500)
  expect(await page.getByText('网络异常').isVisible()).toBe(false)
  await expect(page).toHaveURL(/#\/myinfo$/)
})

test('a failed chunk does not reload the page while the phone is offline', async ({
  page,
  context,
  server,
  signIn,
}) => {
  await signIn('customer')
  await failScreenWhileSending(page, server)
  await context.setOffline(true)
  await server.clearFaults()
  await expect(page.getByRole('progressbar', { name: '加载中' })).toBeHidden()
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
})

test('a map whose chunk failed to load can be retried', async ({ page, signIn }) => {
  await signIn('fleet')
  await failScript(page, /\/assets\/map-/)
  await page.getByRole('button', { name: '车辆位置' }).click()
  await expect(page.getByText('地图加载失败')).toBeVisible()
  await page.getByRole('button', { name: '重试' }).click()
  await expect(page.locator('.leaflet-container')).toBeVisible()
  await expect(page).toHaveURL(/#\/vehicleposition$/)
})

test('unexpected responses at the start lead to a retry or to the login page', async ({ page, server, signIn }) => {
  await signIn('scheduler')
  await expect(page.getByRole('navigation')).toBeVisible()
  await server.fail({ path: '/user/api/v1/auth/token/new', status: 200, message: 'maintenance', times: 1 })
  await page.reload()
  await expect(page.getByRole('heading', { name: '网络请求失败' })).toBeVisible()
  await page.getByRole('button', { name: '重试' }).click()
  await expect(page.getByRole('navigation')).toBeVisible()

  await server.fail({ path: '/user/api/v1/current-token-user/new', status: 200 })
  await page.reload()
  await expect(page.getByText('您没有权限登录!')).toBeVisible()
  await expect(page.getByRole('button', { name: '登录', exact: true })).toBeVisible()
})

test('an offline home screen keeps its tiles and reloads its statistics once the connection is back', async ({
  page,
  context,
  signIn,
}) => {
  // These are the last requests of the sign-in and of the screen 我的. Go offline only after their responses.
  const lastResponses = [/baidu_oauth2_client_credentials/, /current-token-user-sign/].map((last) =>
    page.waitForResponse(last),
  )
  await signIn('scheduler')
  const navigation = page.getByRole('navigation')
  await navigation.getByRole('button', { name: '我的' }).click()
  await expect(page).toHaveURL(/#\/myinfo$/)
  await Promise.all(lastResponses)
  await context.setOffline(true)
  await navigation.getByRole('button', { name: '首页' }).click()
  await expect(page.getByText('信息加载失败，请确定是否网络异常！')).toBeVisible()
  await expect(page.getByRole('button', { name: '生产计划' })).toBeVisible()

  await context.setOffline(false)
  await expect(page.getByRole('button', { name: '重试' })).toBeHidden()
  await expect(page).toHaveURL(/#\/homepage$/)
})

test('a sign-in without a response shows a timeout and not a network error', async ({ page, server, signIn }) => {
  await openApp(page)
  await server.fail({ path: '/user/api/v1/auth/token/new', blocked: true })
  await signIn('scheduler')
  await expect(page.getByText('连接服务器超时(10s)')).toBeVisible({ timeout: 30_000 })
  await expect(page.getByRole('button', { name: '登录', exact: true })).toBeEnabled()
})

test('a hot update does not restart the app while the user is signing in', async ({ page, server, signIn }) => {
  let releaseScript = () => {}
  const scriptReleased = new Promise<void>((resolve) => (releaseScript = resolve))
  await page.route(/\/assets\/fullApp/, async (route) => {
    await scriptReleased
    await route.continue()
  })
  // The user starts typing before the rest of the app has loaded.
  const opened = openApp(page, '/?phone=android&bundle=new')
  const password = page.getByLabel('密码', { exact: true })
  await password.fill('half')
  releaseScript()
  await opened
  const getPhoneCalls = () => page.evaluate(() => window.__phone__?.calls.map(({ method }) => method))
  await expect.poll(getPhoneCalls).toContain('hotUpdate.install')
  await expect(password).toHaveValue('half')

  await server.fail({ path: '/user/api/v1/auth/token/new', blocked: true, times: 1 })
  await signIn('severalPlants')
  await server.waitForFaults()
  expect(await getPhoneCalls()).not.toContain('hotUpdate.restart')
  await server.clearFaultsAfterUse()

  // Choosing a plant is still part of the sign-in. The app checks once a second whether it may restart.
  const plant = page.getByRole('button', { name: /湘湖混凝土有限公司$/ })
  await expect(plant).toBeVisible()
  await page.waitForTimeout(1500)
  expect(await getPhoneCalls()).not.toContain('hotUpdate.restart')
  await plant.click()
  await expect(page.getByText('已成功为您安装最新版本')).toBeVisible()
  await expect(page.getByRole('navigation')).toBeVisible()
})

test('a newer app package is offered, and offered again after its download has failed', async ({
  page,
  server,
  signIn,
}) => {
  await server.change('releases', 'android', { appVer: '0.1.18' })
  await openApp(page, '/?phone=android&version=0.1.17&downloadTime=5000&downloadBreaksAt=0.4')
  await signIn('scheduler')
  const offer = page.getByRole('heading', { name: '检测到更新 0.1.18' })
  await expect(offer).toBeVisible()
  await page.getByRole('button', { name: '稍后再说' }).click()
  await expect(offer).toBeHidden()

  // The phone's back key closes only the offer.
  await page.reload()
  await expect(offer).toBeVisible()
  await page.evaluate(() => window.__phone__?.pressBack())
  await expect(offer).toBeHidden()
  await expect(page.getByText('再点击一次退出!')).toHaveCount(0)

  await page.reload()
  await page.getByRole('button', { name: '立即下载' }).click()
  await expect(page.getByText('正在下载更新文件')).toBeVisible()
  await expect(page.getByText('新版本下载失败，请重试')).toBeVisible()
  await expect(page.getByText('正在下载更新文件')).toBeHidden()
  await expect(offer).toBeVisible()
})
