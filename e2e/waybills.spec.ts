import type { Page } from '@playwright/test'
import decodeQR from 'qr/decode.js'
import { demoMobileNo, type DemoRole } from '../devserver/accounts'
import type { Fault } from '../devserver/faults'
import { button } from './fields'
import { expect, pullDown, test, type Server } from './fixtures'

const NOW = '2020-05-20T14:30:00+08:00'
const minutesAgo = (minutes: number) => new Date(Date.parse(NOW) - minutes * 60_000).toISOString()

const card = (page: Page, number: string) => page.getByRole('button').filter({ hasText: number })
const getTop = async (page: Page, number: string) => (await card(page, number).boundingBox())?.y ?? NaN
const goBack = (page: Page) => button(page, '返回').click()
const openList = (page: Page) => page.getByRole('navigation').getByRole('button', { name: '货单' }).click()

/** Creates thirty waybills for a site with two pumps. The newest is number 1, and number 20 is still on its way. */
async function prepareSite(page: Page, server: Server): Promise<Record<'driver' | 'pumpman', string>> {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  const users = await server.records<{ id: string; name: string; mobileNo: string }>('users')
  const findUser = (role: DemoRole) => users.find(({ mobileNo }) => mobileNo === demoMobileNo(role)) ?? users[0]
  const [driver, customer, pumpman] = [findUser('driver'), findUser('customer'), findUser('pump')]

  const pumps = ['B01', 'B02'].map((code) => ({
    carID: `car ${code}`,
    code,
    species: 'scsp_fixed_pump',
    driverIDs: '',
  }))
  for (const pump of pumps) await server.add('cars', pump)
  const contact = { contactID: customer?.id, name: customer?.name, mobileNo: customer?.mobileNo }
  const project = { contractID: 'garden', projectName: '湖滨花园二期', projectShortName: '湖滨花园' }
  await server.replace('projects', [{ ...project, constructionManager: [contact] }])
  const crew = [{ pumpmanUser: { sid: pumpman?.id, name: pumpman?.name } }]
  const order = {
    ...project,
    taskID: 'slab',
    state: 'pts_suspending',
    prdTaskPumpDetail: pumps.map(({ carID, code }) => ({
      sid: code,
      type: 'ptpt_fixed',
      pumpCar: { sid: carID, code },
      prdPumpTask: { sid: code, prdPumpTaskPumpman: crew },
    })),
  }
  await server.replace('orders', [order])

  const waybill = {
    ...project,
    taskID: 'slab',
    driverID: driver?.id,
    carNo: '08',
    constructionSite: '3#楼板',
    distance: 12,
  }
  const loads = Array.from({ length: 30 }, (_, index) => ({
    ...waybill,
    taskDetailID: `load ${index + 1}`,
    taskDetailNo: `NO${String(index + 1).padStart(2, '0')}`,
    createTime: minutesAgo(index),
    endProductionTime: minutesAgo(index),
    backTime: NOW,
    totalVolume: 10,
    signVolume: 10,
    state: 'ptds_completed',
  }))
  Object.assign(loads[19] ?? {}, {
    state: 'ptds_delivering',
    signVolume: 0,
    concreteTotalVolume: 9,
    mortarTotalVolume: 1,
    pourWay: 'ptpw_pumping',
    taskDetailCompute: { estimatedArrivalTime: 12, distanceLeft: 5 },
  })
  await server.replace('waybills', loads)
  return { driver: driver?.id ?? '', pumpman: pumpman?.id ?? '' }
}

test('a driver can start unloading at the second pump, and the list keeps its scroll position', async ({
  page,
  server,
  signIn,
}) => {
  const { pumpman } = await prepareSite(page, server)
  await signIn('driver')
  await openList(page)
  await expect(page.getByText('本月发30车300.0方')).toBeVisible()
  await card(page, 'NO10').scrollIntoViewIfNeeded()
  await card(page, 'NO20').scrollIntoViewIfNeeded()
  await expect(card(page, 'NO30')).toBeAttached()
  await expect(card(page, 'NO20')).toContainText('到达剩余: 12分钟')
  await expect(page.getByText('12分钟')).toHaveCSS('color', 'rgb(201, 42, 42)')
  const position = await getTop(page, 'NO20')

  await card(page, 'NO20').click()
  await expect(page.getByText('10方(混凝土9方+ 砂浆1方）')).toBeVisible()
  await button(page, '第2页').click()
  await expect(page.getByText('B02')).toBeInViewport()
  await button(page, '卸料开始').click()
  await page.getByRole('button', { name: '手动选择泵车、泵工' }).click()
  await choose(page, '泵车', 'B02')
  await choose(page, '泵工', '吴永刚')
  await button(page, '确认').click()
  await expect(page.getByText('开始卸料', { exact: true })).toBeVisible()
  await expect(page.locator('[aria-current=step]')).toHaveText('施工中')
  await expect(button(page, '货单剩退')).toBeVisible()
  const sent = (await server.requests()).find(({ path }) => path.includes('/unloading/'))
  expect(sent?.body).toEqual({ pumpCarID: 'car B02', pumpmanID: pumpman })

  const countListRequests = async () =>
    (await server.requests()).filter(({ path }) => path.includes('/prd-task-detail-driver/')).length
  const requestCount = await countListRequests()
  await goBack(page)
  await expect(card(page, 'NO20')).toContainText('施工中')
  expect(await getTop(page, 'NO20')).toBeCloseTo(position, 0)
  // The list reloads after the change, and still keeps its scroll position.
  await expect.poll(countListRequests).toBe(requestCount + 1)
  await page.waitForTimeout(300)
  expect(await getTop(page, 'NO20')).toBeCloseTo(position, 0)
})

test('a customer who has moved to another project sees only the waybills of the new one', async ({
  page,
  server,
  signIn,
}) => {
  await prepareSite(page, server)
  await signIn('customer')
  await expect(page.getByText('湖滨花园').first()).toBeVisible()
  const [garden] = await server.records<object>('projects')
  await server.replace('projects', [{ ...garden, contractID: 'mill', projectName: '轧钢厂' }])
  await server.change('waybills', 'load 7', { contractID: 'mill' })
  await openList(page)
  await expect(page.getByRole('heading', { name: '轧钢厂' })).toBeVisible()
  await expect(page.getByRole('article')).toHaveText([/NO07/])
})

async function choose(page: Page, field: string, option: string): Promise<void> {
  await page.getByRole('group', { name: field }).getByRole('button').click()
  await button(page, option).click()
}

test('a customer can filter waybills by reconciliation state, open one and show its QR code', async ({
  page,
  server,
  signIn,
}) => {
  await prepareSite(page, server)
  await server.change('waybills', 'load 3', {
    signVolume: 8,
    checking: { ptdct_customer: 'ptdccs_abnormal' },
    checks: { ptdct_customer: { actualSignVolume: 7.5, reason: '少方' } },
  })
  await server.add('configs', { code: 'app', key: 'app-customer-waybill-show-qrcode', value: true })
  // The customer opens the list before the home screen has loaded the projects.
  await server.fail({ path: '/bills/api/v1/construction-manager-contract', blocked: true })
  await signIn('customer')
  await openList(page)
  await server.clearFaultsAfterUse()
  await expect(page.getByText('本月发30车')).toBeVisible()
  await button(page, '对账状态').click()
  await button(page, '对账异常').click()
  await button(page, '确定').click()
  await expect(page.getByRole('article')).toHaveCount(1)
  await expect(page.getByRole('article')).toHaveText(/NO03.*\(08\)3#楼板.*签收方量:8方.*异常签收.*对账异常/)

  await page.getByRole('article').click()
  await expect(page.getByText('实际签收方量:7.5')).toBeVisible()
  await expect(page.getByText('异常签收，原因:未填写')).toBeVisible()

  await button(page, '菜单').click()
  await page.getByRole('menuitem', { name: '货单对账' }).click()
  await expect(page).toHaveURL(/#\/checkwaybill$/)
  await page.goBack()

  await button(page, '货单二维码').click()
  await expect(page.getByRole('heading', { name: '货单NO03' })).toBeVisible()
  const codes = await server.records<{ quickResponseCodeID: string; relationResourceId: string }>('qrCodes')
  const scanned = decodeQR(await readPixels(page))
  expect(codes.find(({ quickResponseCodeID }) => quickResponseCodeID === scanned)?.relationResourceId).toBe('load 3')

  await goBack(page)
  await expect(button(page, '电话')).toBeVisible()
  // If the waybill fails to reload, the page still shows it, but without buttons, because its state may have changed.
  await server.fail({ path: '/bills/api/v1/prd-task-detail/', lost: true })
  await pullDown(page)
  await expect(page.getByText('加载失败', { exact: true })).toBeVisible()
  await expect(button(page, '电话')).toBeHidden()
  await expect(page.getByText('异常签收，原因:未填写')).toBeVisible()
})

async function readPixels(page: Page): Promise<{ width: number; height: number; data: Uint8Array }> {
  const data = await page.locator('canvas').evaluate((canvas: HTMLCanvasElement) => {
    return [...(canvas.getContext('2d')?.getImageData(0, 0, 300, 300).data ?? [])]
  })
  return { width: 300, height: 300, data: Uint8Array.from(data) }
}

test('late responses of a waybill page do not affect the next screen', async ({ page, server, signIn }) => {
  await prepareSite(page, server)
  await signIn('driver')
  await openList(page)
  const slowResponse = { blocked: true, times: 1 } satisfies Partial<Fault>

  // The error for one record arrives after the next record has been opened.
  await server.fail({ path: '/bills/api/v1/prd-task-detail/', ...slowResponse, status: 400, message: 'not found' })
  await card(page, 'NO01').click()
  await server.waitForFaults()
  await goBack(page)
  await card(page, 'NO10').scrollIntoViewIfNeeded()
  await card(page, 'NO20').scrollIntoViewIfNeeded()
  await card(page, 'NO20').click()
  await expect(button(page, '卸料开始')).toBeVisible()
  await server.clearFaultsAfterUse()
  await page.waitForTimeout(500)
  await expect(button(page, '卸料开始')).toBeVisible()
  await expect(page.getByRole('alert')).toBeHidden()

  // A QR code that arrives late does not open over the list. The first step back closes the loading overlay.
  await server.fail({ path: '/base/api/v1/QRCode/find-and-create', ...slowResponse })
  await button(page, '货单二维码').click()
  await server.waitForFaults()
  await page.goBack()
  await expect(page.locator('.kro-modal')).toBeHidden()
  await goBack(page)
  await server.clearFaultsAfterUse()
  await page.waitForTimeout(500)
  await expect(page).toHaveURL(/#\/waybilllist$/)

  // The driver goes back before the response arrives. The unloading still succeeds, but the page must not open again.
  await card(page, 'NO20').click()
  await server.fail({ path: '/ibase/api/v1/prd-task-detail', blocked: true })
  await button(page, '卸料开始').click()
  await page.getByRole('button', { name: '手动选择泵车、泵工' }).click()
  await choose(page, '泵车', 'B02')
  await choose(page, '泵工', '吴永刚')
  await button(page, '确认').click()
  // Going back first hides the progress, then closes the dialog, then leaves the page.
  for (const layer of [page.getByText('正在处理'), page.getByRole('group', { name: '泵工' })]) {
    await expect(layer).toBeVisible()
    await page.goBack()
    await expect(layer).toBeHidden()
    await expect(page).toHaveURL(/#\/waybillinfo$/)
  }
  await page.goBack()
  await server.clearFaultsAfterUse()
  await expect(card(page, 'NO20')).toContainText('施工中')
  await expect(page).toHaveURL(/#\/waybilllist$/)
})
