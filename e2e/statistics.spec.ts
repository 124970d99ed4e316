import type { Page } from '@playwright/test'
import { button } from './fields'
import { expect, pullDown, simulateReconnect, test, type Server } from './fixtures'

const NOW = '2020-05-20T14:30:00+08:00'

const rows = (page: Page) => page.locator('.scroll-container .cells')
const scrollToEnd = (page: Page) => page.locator('.scroll-container footer').scrollIntoViewIfNeeded()

/** Replaces all waybills, and creates the contracts 1 to 45 of two customers. The record of contract 7 is missing. */
async function preparePlant(page: Page, server: Server, waybills: object[]): Promise<void> {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  await server.replace('orders', [])
  const customers = ['天目建设', '江南路桥']
  await server.replace(
    'customers',
    customers.map((name, index) => ({ customerID: `customer ${index}`, name })),
  )
  const contracts = Array.from({ length: 45 }, (_, index) => index + 1).filter((number) => number !== 7)
  await server.replace(
    'projects',
    contracts.map((number) => ({
      contractID: `contract ${number}`,
      contractNo: `HT-${number}`,
      projectName: `工地${number}`,
      customerID: `customer ${number % 2}`,
    })),
  )
  await server.replace('waybills', waybills)
}

const waybill = (contract: number, day = '20', fields = {}) => ({
  contractID: `contract ${contract}`,
  state: 'ptds_completed',
  createTime: `2020-05-${day}T09:00:00+08:00`,
  endProductionTime: `2020-05-${day}T09:10:00+08:00`,
  totalVolume: 10,
  signVolume: 10,
  surplusVolume: 0,
  ...fields,
})

test('delivery statistics load contracts page by page, and keep the selected month when grouped by customer', async ({
  page,
  server,
  signIn,
}) => {
  const waybills = Array.from({ length: 44 }, (_, index) => waybill(index + 1))
  await preparePlant(page, server, [...waybills, waybill(3), waybill(5, '19'), waybill(5, '03'), waybill(6, '03')])
  // Contract 45 has an order but no waybills.
  await server.add('orders', { contractID: 'contract 45', state: 'pts_suspending', arrangeTime: NOW })
  await signIn('senior')
  await button(page, '发货统计').click()

  await expect(page.getByText('发货450方45车')).toBeVisible()
  await expect(rows(page).first()).toHaveText(/^1\s*工地3\s*HT-3\s*20方\/2车$/)
  await expect(rows(page)).toHaveCount(19)
  await scrollToEnd(page)
  await expect(rows(page)).toHaveCount(39)
  await scrollToEnd(page)
  await expect(rows(page)).toHaveCount(43)
  await expect(page.getByText('已经到底了')).toBeVisible()

  await button(page, '本月').click()
  await expect(page.getByText('发货480方48车')).toBeVisible()
  await button(page, '菜单').click()
  await page.getByRole('menuitem', { name: '按客户' }).click()
  await expect(page).toHaveURL(/#\/waybillstatisbasecustomer$/)
  await expect(button(page, '本月')).toHaveAttribute('aria-pressed', 'true')
  await expect(rows(page)).toHaveText([/江南路桥\s*240方\/24车/, /天目建设\s*230方\/23车/])
  await button(page, '返回').click()
  await expect(page).toHaveURL(/#\/homepage$/)
})

test('statistics never mix two periods, even after late or failed responses', async ({ page, server, signIn }) => {
  const waitTimes = { arriveTime: '2020-05-20T09:30:00+08:00', startUnloadTime: '2020-05-20T09:52:30+08:00' }
  const today = Array.from({ length: 22 }, (_, index) => waybill(index + 8, '20', waitTimes))
  const yesterday = waybill(1, '19', {
    arriveTime: '2020-05-19T10:00+08:00',
    startUnloadTime: '2020-05-19T11:00+08:00',
  })
  await preparePlant(page, server, [...today, yesterday, { ...yesterday }])
  await signIn('senior')
  await button(page, '压车统计').click()
  await expect(page.getByText('总计压车22次 时长8.25小时')).toBeVisible()
  await expect(rows(page)).toHaveCount(20)

  const path = '/ibase/api/v1/statistics'
  await server.fail({ path, blocked: true, times: 2 })
  await button(page, '昨天').click()
  await server.waitForFaults()
  await button(page, '今日').click()
  await expect(rows(page).first()).toContainText(/工地\d+\s*1\s*0\.38/)
  await server.clearFaultsAfterUse()
  await page.waitForTimeout(500)
  await expect(page.getByText('总计压车22次 时长8.25小时')).toBeVisible()
  await expect(rows(page)).toHaveCount(20)

  await server.fail({ path, message: 'out of order' })
  await button(page, '昨天').click()
  await expect(page.getByText('总计压车–次 时长–小时')).toBeVisible()
  await expect(rows(page)).toHaveCount(0)
  await expect(button(page, '重试')).toBeVisible()
  await server.clearFaultsAfterUse()
  await button(page, '重试').click()
  await expect(page.getByText('总计压车2次 时长2小时')).toBeVisible()
  await expect(rows(page)).toHaveText([/^1\s*工地1\s*2\s*2$/])

  await server.add('waybills', yesterday)
  await pullDown(page, 250)
  await expect(rows(page)).toHaveText([/^1\s*工地1\s*3\s*3$/])
  await expect(page.getByText('总计压车3次 时长3小时')).toBeVisible()

  // Totals that failed to load are requested again after reconnecting, for the currently selected period.
  const isTotalsRequest = (url: URL) => url.pathname.startsWith(path) && !url.search.includes('values')
  await page.route(isTotalsRequest, (route) => route.abort())
  await button(page, '今日').click()
  await expect(page.getByText('总计压车–次 时长–小时')).toBeVisible()
  await expect(rows(page)).toHaveCount(20)
  await page.unroute(isTotalsRequest)
  await simulateReconnect(page)
  await expect(page.getByText('总计压车22次 时长8.25小时')).toBeVisible()
})

test('a manager compares trips and fuel consumption by truck and by driver', async ({ page, server, signIn }) => {
  const trip = (carNo: string, driverName: string, distance: number) =>
    waybill(1, '20', { carNo, driverName, driverID: driverName, distance })
  await preparePlant(page, server, [
    trip('08', '张志强', 10),
    trip('08', '张志强', 10),
    trip('12', '李建国', 50),
    trip('15', '张志强', 6),
  ])
  await signIn('senior')
  await button(page, '出车统计').click()
  const totals = page.locator('.kro-period-statis li')
  const expectOrder = (...cars: string[]) => expect(rows(page)).toHaveText(cars.map((car) => new RegExp(`^\\d${car}`)))
  await expect(totals).toHaveText(['4 趟次', '1.75 升/方', '50.67 公里/车', '45.95 升/百公里'])
  // Position, truck, driver, number of trips, kilometres there and back, and fuel consumption.
  await expect(rows(page).first()).toHaveText('108张志强24019.8')

  const copied = await page.evaluate(() => {
    let text = ''
    addEventListener('copy', ({ clipboardData }) => (text = clipboardData?.getData('text/plain') ?? ''))
    document.execCommand('selectAll')
    document.execCommand('copy')
    return text.split('\n')
  })
  expect(copied.slice(0, 2)).toEqual(['\t车号\t姓名\t趟次\t公里数\t油耗', '1\t08\t张志强\t2\t40\t19.8'])

  await button(page, '油耗').click()
  await expectOrder('12', '08', '15')
  await button(page, '油耗').click()
  await expectOrder('15', '08', '12')
  await button(page, '趟次').click()
  await expectOrder('08', '12', '15')

  await button(page, '昨天').click()
  await expect(page.getByText('暂没有出车信息！')).toBeVisible()
  await expect(totals).toHaveText(['0 趟次', '0 升/方', '0 公里/车', '0 升/百公里'])
  await button(page, '本月').click()
  await expectOrder('08', '12', '15')
  await button(page, '菜单').click()
  await page.getByRole('menuitem', { name: '按司机' }).click()
  await expect(totals.nth(2)).toHaveText('76 公里/人')
  await expect(rows(page)).toHaveText(['1张志强08,1535226.34', '2李建国12110043.5'])
  await expect(button(page, '本月')).toHaveAttribute('aria-pressed', 'true')

  await server.add('waybills', trip('99', '王海', 31_206.185))
  await pullDown(page, 250)
  const longest = rows(page).filter({ hasText: '62,412.37' })
  await expect(longest).toBeVisible()
  const areComplete = (cells: Element[]) => cells.every(({ scrollWidth, clientWidth }) => scrollWidth <= clientWidth)
  expect(await longest.locator('.values span').evaluateAll(areComplete)).toBe(true)

  await page.goto('/#/oillossstatis')
  await expect(totals).toHaveText(['5 趟次', '50 方', '62,564 公里', /升/])
  await expect(rows(page).first()).toHaveText('108张志强2')
})
