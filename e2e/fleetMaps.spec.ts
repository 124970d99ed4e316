import type { Page } from '@playwright/test'
import { button } from './fields'
import { expect, openApp, test } from './fixtures'

const title = (page: Page) => page.getByRole('heading', { level: 1 })

interface Car {
  carID: string
  code: string
  state: string
}

test('a dispatcher finds a truck on the board and on the map of the fleet, and follows it', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('scheduler')
  await page.getByRole('button', { name: '车辆状态' }).click()
  const board = page.locator('.scroll-container')
  await expect(board.getByRole('heading', { name: '就绪' })).toBeVisible()
  const cars = await server.records<Car>('cars')
  const paused = cars.find(({ state }) => state === 'scst_suspended')
  const disabled = cars.find(({ state }) => state === 'scst_disabled')

  await page.getByRole('searchbox').fill(disabled?.code ?? '')
  await page.getByRole('button', { name: `${disabled?.code} 停用中` }).click()
  await expect(page.getByRole('alert')).toHaveText(/不在当前页面，可能绑定的不是三天内的货单！$/)

  const tag = board.getByTitle(paused?.code ?? '')
  await page.getByRole('searchbox').fill(paused?.code ?? '')
  await page
    .getByRole('button', { name: `${paused?.code} 暂停中` })
    .first()
    .click()
  await expect(tag).toBeInViewport()
  // The same tap finds the truck again after the user has scrolled away.
  await button(page, '回到顶部').click()
  await expect(tag).not.toBeInViewport()
  await page.getByRole('searchbox').focus()
  await page
    .getByRole('button', { name: `${paused?.code} 暂停中` })
    .first()
    .click()
  await expect(tag).toBeInViewport()
  // Hovering waits until the board has stopped scrolling.
  await tag.hover()
  const top = (await tag.boundingBox())?.y
  await tag.click()
  await button(page, '定位').click()
  await expect(title(page)).toHaveText(`${paused?.code}号 - 0公里/小时`)
  await expect(page.locator('.kro-live-map svg').first()).toBeInViewport()
  await button(page, '返回').click()
  await expect(page).toHaveURL(/#\/carinfo$/)
  await button(page, '返回').click()
  await expect(tag).toBeVisible()
  expect((await tag.boundingBox())?.y).toBeCloseTo(top ?? 0, 0)
  await button(page, '返回').click()

  await page.getByRole('button', { name: '车辆位置' }).click()
  await button(page, '车辆列表').click()
  await page.getByRole('button', { name: /^34 - / }).click()
  await expect(page.getByRole('alert')).toHaveText('该车辆没有定位信息')
  await page.getByRole('button', { name: /^01 - / }).click()
  await expect(page.locator('.kro-map-label.chosen')).toHaveText('01')
  await expect(page.locator('.kro-map-label.chosen')).toBeInViewport()
})

test('a driver sees the route to the site, even if GPS fails once, and opens it in a navigation app', async ({
  page,
  server,
  signIn,
}) => {
  await openApp(page, '/?phone=android&apps=com.autonavi.minimap')
  await signIn('driver')
  await page.getByRole('navigation').getByRole('button', { name: '货单' }).click()
  await expect(page).toHaveURL(/waybilllist/)
  await page.getByRole('button').filter({ hasText: '运送中' }).first().click()
  await button(page, '定位').click()
  await expect(title(page)).toHaveText(/^\d+号 - \d+公里\/小时$/)
  await expect(page.getByText(/^剩余[\d.]+公里 \d+分钟$/)).toBeVisible()
  await expect(page.getByTitle('厂商')).toBeInViewport()
  await expect(page.getByTitle('工地')).toBeInViewport()

  const code = (await title(page).textContent())?.split('号')[0]
  const car = (await server.records<Car>('cars')).find((other) => other.code === code)
  await server.fail({ path: '/ibase/api/v1/car-last-gnss-info', status: 400, message: 'GPS data not found', times: 1 })
  await page.clock.fastForward(10_000)
  await expect(page.getByRole('alert')).toHaveText('未获取到车辆GPS')
  await server.change('cars', car?.carID ?? '', { vec1: 77 })
  await page.clock.fastForward(10_000)
  await expect(title(page)).toHaveText(`${code}号 - 77公里/小时`)

  await button(page, '开始导航').click()
  await button(page, '百度地图').click()
  await expect(page.getByText('您尚未安装百度地图')).toBeVisible()
  await page.clock.fastForward(1000)
  await button(page, '开始导航').click()
  await button(page, '高德地图').click()
  const getLaunchedUrl = () =>
    page.evaluate(() => window.__phone__?.calls.find(({ method }) => method === 'appLauncher.launch')?.args[0])
  await expect.poll(getLaunchedUrl).toMatch(/^amapuri:\/\/route\/plan\/\?.*slat=30\.1.*dlat=30\./)
})

test("maps show the phone's position and the coordinates of a tapped place", async ({ page, signIn }) => {
  // Some phones report a negative longitude by mistake. The app corrects it.
  await openApp(page, '/?phone=android&position=-120.21,30.15')
  await signIn('scheduler')
  await page.getByRole('navigation').getByRole('button', { name: '我的' }).click()
  await page.getByRole('button', { name: '关于' }).click()
  await page.getByRole('button', { name: '我的位置' }).click()
  await expect(page.getByText('GPS坐标(经度:120.21,维度:30.15)')).toBeVisible()
  await expect(page.getByTitle('我', { exact: true })).toBeInViewport()
  await expect(page.getByTitle('厂商')).toBeAttached()

  await page.evaluate(() => (location.hash = '#/mapsite'))
  const coordinates = page.getByText('高德地图(')
  await expect(coordinates).toHaveText('高德地图(经度:0,维度:0)')
  for (const x of [100, 250]) {
    const before = await coordinates.textContent()
    await page.locator('.kro-live-map').click({ position: { x, y: 200 } })
    await expect(coordinates).not.toHaveText(before ?? '')
    await expect(coordinates).toHaveText(/^高德地图\(经度:120\.\d{1,6},维度:30\.\d{1,6}\)/)
    await expect(page.getByTitle('工地')).toHaveCount(1)
  }
  await button(page, '定位').click()
  await expect(page).toHaveURL(/#\/mapmylocation$/)
})
