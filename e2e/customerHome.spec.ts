import type { Page } from '@playwright/test'
import { demoMobileNo, type DemoRole } from '../devserver/accounts'
import type { User } from '../devserver/world/types'
import { button } from './fields'
import { enforceContentPolicy, expect, openApp, pullDown, test, type Server } from './fixtures'

const NOW = '2020-05-20T14:30:00+08:00'
const ago = (minutes: number) => new Date(Date.parse(NOW) - minutes * 60_000).toISOString()

const title = (page: Page, name: string) => page.getByRole('banner').getByText(name, { exact: true })

const garden = { contractID: 'garden', projectName: '湖滨花园二期' }
const order = (taskID: string, constructionSite: string, minutes: number) => ({
  ...garden,
  taskID,
  taskNo: `NO-${taskID}`,
  constructionSite,
  createTime: ago(minutes),
  state: 'pts_opening',
  contactName: '顾建华',
  contactMobileNo: '13500000002',
  prdTaskGeofence: { center: [120.25, 30.18], radius: 100 },
  scheduledCa: 60,
  reportCa: 30,
  statisticsCa: 30,
})
const waybill = (at: number, taskID: string, state: string) => ({
  ...garden,
  taskID,
  state,
  taskDetailID: `load ${at}`,
  taskDetailNo: `LOAD${at}`,
  createTime: ago(at),
  carID: `truck ${at}`,
  carNo: `0${at}`,
  carPlateNumber: `浙A0000${at}`,
  driverName: `司机${at}`,
  driverMobileNo: `1370000000${at}`,
  totalVolume: 10 + at,
})

/** Creates a site with three orders, of which the oldest has two trucks, and a waybill of another site. */
async function openSite(page: Page, server: Server): Promise<void> {
  await page.clock.install({ time: NOW })
  await server.setTime(NOW)
  const users = await server.records<User>('users')
  const customer = users.find(({ mobileNo }) => mobileNo === demoMobileNo('customer'))
  const contact = { contactID: customer?.id, name: customer?.name, mobileNo: customer?.mobileNo }
  await server.replace('projects', [{ ...garden, constructionManager: [contact], constructionMember: [] }])
  await server.replace('orders', [order('roof', '屋面', 10), order('wall', '剪力墙', 20), order('slab', '底板', 30)])
  await server.replace('waybills', [
    waybill(1, 'slab', 'ptds_delivering'),
    waybill(2, 'slab', 'ptds_unloading'),
    { ...waybill(3, 'other', 'ptds_unloading'), contractID: 'other' },
  ])
  const truck = { species: 'scsp_mixer', lon: 120.22, lat: 30.16, dateTime: Date.parse(NOW) / 1000 }
  await server.replace(
    'cars',
    ['scst_delivering', 'scst_unloading'].map((state, at) => ({ ...truck, carID: `truck ${at + 1}`, state })),
  )
}

test("a customer's home screen keeps the selected order after a reload, and offers to go on duty for it", async ({
  page,
  server,
  signIn,
}) => {
  await openSite(page, server)
  await signIn('customer')
  await expect(title(page, '屋面')).toBeVisible()
  await expect(page.getByText('当前没有运送车辆')).toBeVisible()

  await button(page, '第3页').click()
  await expect(title(page, '底板')).toBeVisible()
  await expect(page.getByText('01 司机1 LOAD1')).toBeVisible()
  for (const truck of ['01', '02']) await expect(page.locator('.kro-map-label', { hasText: truck })).toHaveCount(1)
  await expect(button(page, '小票')).toBeDisabled()
  await button(page, '车辆列表').click()
  await button(page, '02 - 浙A00002 - 司机2').click()
  await expect(page.getByText('02 司机2 LOAD2')).toBeVisible()
  await expect(button(page, '小票')).toBeEnabled()
  await button(page, '联系司机').click()
  await expect(page.getByRole('link', { name: '司机2(司机)' })).toHaveAttribute('href', 'tel:13700000002')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toBeHidden()

  await server.fail({ path: '/bills/api/v1/prd-task-detail', message: 'out of order' })
  await page.reload()
  await expect(page.getByText('车辆信息加载失败')).toBeVisible()
  await expect(page.getByText('调度员:')).toBeVisible()
  await server.recover()
  await button(page, '重试').click()
  await expect(page.getByText('01 司机1 LOAD1')).toBeVisible()
  await button(page, '车辆列表').click()
  await button(page, '02 - 浙A00002 - 司机2').click()

  await server.add('orders', order('stairs', '楼梯', 0))
  await pullDown(page, 440)
  await expect(page.getByText('4/4')).toBeInViewport()
  await expect(title(page, '底板')).toBeVisible()
  await expect(page.getByText('02 司机2 LOAD2')).toBeVisible()

  await button(page, '当班').click()
  await expect(page.getByText('顾建华（13500000002）正在当班，确定成为订单NO-slab的现场联系人？')).toBeVisible()
  // If another user has gone on duty meanwhile, the app names them and asks again.
  await server.change('orders', 'slab', { contactName: '何丽', contactMobileNo: '13500000003', strengthNo: 'C35' })
  await button(page, '确认').click()
  await expect(page.getByText('现场联系人已变更，请核对后再提交')).toBeVisible()
  await expect(page.getByText('C35')).toBeVisible()
  await button(page, '当班').click()
  await expect(page.getByText('何丽（13500000003）正在当班，确定成为订单NO-slab的现场联系人？')).toBeVisible()
  await button(page, '确认').click()
  await expect(button(page, '休班')).toBeVisible()

  await page.getByText('LOAD2').click()
  await expect(page).toHaveURL(/#\/waybillinfo$/)
  await button(page, '返回').click()
  await expect(title(page, '底板')).toBeVisible()
  await expect(page.getByText('02 司机2 LOAD2')).toBeVisible()
  await expect(page.getByText('4/4')).toBeInViewport()

  // The orders stay when the projects fail to load, also after a restart.
  await server.fail({ path: '/bills/api/v1/construction-manager-contract', message: 'out of order' })
  await server.fail({ path: '/bills/api/v1/contact-active-contract', message: 'out of order' })
  // The message disappears quickly, so start waiting for it before the pull.
  const hasFailed = page.waitForFunction(() => document.body.textContent?.includes('加载失败'))
  await pullDown(page, 440)
  await hasFailed
  await expect(title(page, '底板')).toBeVisible()
  await page.reload()
  await expect(title(page, '底板')).toBeVisible()
})

test('the back key exits the full-screen map without closing the app', async ({ page, signIn }) => {
  await openApp(page, '/?phone=android')
  await signIn('customer')
  await button(page, '全屏').click()
  await page.evaluate(() => window.__phone__?.pressBack())
  await expect(button(page, '全屏')).toBeVisible()
  await expect(page.getByText('再点击一次退出!')).toHaveCount(0)
})

test('the pages of a document fill the width of a phone', async ({ page, signIn }) => {
  await openApp(page, '/?phone=android')
  await signIn('customer')
  await button(page, '配比').click()
  await expect(button(page, '下载')).toBeInViewport()
  expect((await page.locator('canvas').boundingBox())?.width).toBe(375)
})

test("printing from a phone's browser fits a document to the width of the paper", async ({ page, signIn }) => {
  await enforceContentPolicy(page)
  await page.addInitScript(() => Object.defineProperty(navigator, 'userAgent', { value: 'Android' }))
  await signIn('customer')
  await button(page, '配比').click()
  await button(page, '打印').click()
  const picture = page.frameLocator('#print-iframe').locator('img')
  expect(await picture.evaluate((img: HTMLImageElement) => img.width - img.ownerDocument.body.clientWidth)).toBe(0)
})

test('a customer can sign only for loads of their own site, by number or QR code', async ({ page, server, signIn }) => {
  await openSite(page, server)
  const code = (at: number) => ({
    quickResponseCodeID: `code ${at}`,
    relationResourceId: `load ${at}`,
    relationResourceType: 'prd_task_detail',
  })
  await server.replace('qrCodes', [2, 3].map(code))
  await openApp(page, '/?phone=android&scan=code%203')
  await signIn('customer')

  await button(page, '扫码签收').click()
  await button(page, '打开相机扫一扫').click()
  const refusal = page.getByText('不是您的当前工程货单,请重新扫码或切换工程？')
  await expect(refusal).toBeVisible()
  await page.evaluate(() => window.__phone__ && (window.__phone__.state.scan = null))
  await button(page, '重新扫码').click()
  await expect(page.getByText('无效货单,请重新扫码？')).toBeVisible()
  await page.evaluate(() => window.__phone__ && (window.__phone__.state.scan = 'code 2'))
  await button(page, '重新扫码').click()
  await expect(page.getByText('LOAD2')).toBeVisible()
  await expect(page).toHaveURL(/#\/waybillsign$/)

  await button(page, '返回').click()
  await button(page, '扫码签收').click()
  await button(page, '手动输入货单号').click()
  await page.getByRole('dialog').getByRole('textbox').fill('LOAD3')
  await button(page, '确认').click()
  await expect(refusal).toBeVisible()
})

const pumpTask = (at: number, pumpman: User | undefined, minutes: number) => ({
  ...garden,
  pumpTaskID: `task ${at}`,
  pumpTaskNo: `PUMP${at}`,
  taskID: 'slab',
  pumpCarID: `pump ${at}`,
  pumpCarNo: `泵车${at}`,
  createTime: ago(minutes),
  state: 'ppts_executing',
  scheduledCa: 60,
  pumpmans: [{ pumpmanID: pumpman?.id, pumpmanName: pumpman?.name }],
  pumpCarOnDutyPumpmanID: pumpman?.id,
})

test('a pumpman completes the task named in the dialog, and can go on duty only at the site', async ({
  page,
  server,
  signIn,
}) => {
  await openSite(page, server)
  const users = await server.records<User>('users')
  const pumpman = users.find(({ mobileNo }) => mobileNo === demoMobileNo('pump'))
  await server.replace('pumpTasks', [pumpTask(1, pumpman, 20), pumpTask(2, pumpman, 30)])
  for (const at of [1, 2, 3]) {
    await server.add('cars', { carID: `pump ${at}`, code: `泵车${at}`, species: 'scsp_fixed_pump' })
  }
  await server.change('configs', 'app-pumpman-on-duty-in-site', { value: true })
  await openApp(page, '/?phone=android&position=120.2,30.1')
  await signIn('pump')

  const slide = (number: string) => page.locator('.van-swipe-item').filter({ hasText: number })
  await expect(page.getByText('共2个')).toBeVisible()
  await page.locator('.scroll-container').getByRole('button', { name: '第2页' }).click()
  await expect(slide('PUMP2')).toBeInViewport()
  await slide('PUMP2').getByRole('button', { name: '完成任务' }).click()
  await expect(page.getByText('泵车2 PUMP2确认完成任务？')).toBeVisible()

  // Another task arrives while the dialog is open.
  await server.add('pumpTasks', pumpTask(3, pumpman, 0))
  await page.clock.fastForward(61_000)
  await expect(page.getByText('共3个')).toBeAttached()
  await button(page, '是').click()
  await expect(page.getByText('共2个')).toBeVisible()
  const completedTasks = (await server.records<{ pumpTaskNo: string; state: string }>('pumpTasks')).filter(
    ({ state }) => state === 'ppts_done',
  )
  expect(completedTasks.map(({ pumpTaskNo }) => pumpTaskNo)).toEqual(['PUMP2'])

  await expect(slide('PUMP3')).toBeInViewport()
  const taskButton = (name: string) => slide('PUMP3').getByRole('button', { name, exact: true })
  await taskButton('休班').click()
  // If another pumpman has gone on duty meanwhile, they stay on duty.
  await server.change('pumpTasks', 'task 3', { pumpCarOnDutyPumpmanID: 'colleague' })
  await button(page, '是').click()
  await expect(page.getByText('任务已变更，请核对后再提交')).toBeVisible()
  await expect(taskButton('休班')).toBeDisabled()
  await taskButton('当班').click()
  await button(page, '是').click()
  await expect(page.getByText('您当前不在工地，无法当班！')).toBeVisible()
  await page.evaluate(() => {
    if (window.__phone__) window.__phone__.state.position = { longitude: 120.25, latitude: 30.18, accuracy: 10 }
  })
  await taskButton('当班').click()
  await button(page, '是').click()
  await expect(taskButton('休班')).toBeEnabled()
})

test('the chart shows the last selected period, even if earlier responses arrive late or fail', async ({
  page,
  server,
  signIn,
}) => {
  // Series that the user has hidden stay hidden when the totals arrive.
  await server.fail({ path: '/boss/api/v1/app/produce-all', held: true, times: 1 })
  await signIn('boss')
  const chart = page.getByRole('img', { name: /生产方量$/ })
  await expect(page.getByText(/^累计实际生产方量:\d/)).toBeVisible()
  await button(page, '非泵方量').click()
  await server.recover()
  await expect(page.locator('dl > div', { hasText: '全年销售(万元)' })).toContainText(/\d/)
  await expect(page.getByText(/^累计实际泵送方量:\d/)).toBeVisible()

  const path = '/boss/api/v1/app/produce-count'
  await server.fail({ path, held: true, times: 1 })
  await button(page, '昨天').click()
  await server.waitForFaults()
  await button(page, '去年').click()
  await expect(chart).toHaveAccessibleName('去年生产方量')
  await server.recover()
  await page.waitForTimeout(500)
  await expect(chart).toHaveAccessibleName('去年生产方量')

  await server.fail({ path, message: 'out of order', times: 1 })
  await button(page, '十日').click()
  await expect(page.getByText('out of order')).toBeVisible()
  await expect(button(page, '去年')).toHaveAttribute('aria-pressed', 'true')
})

test('the boss of a group compares its companies', async ({ page, server, signIn }) => {
  await server.fail({ path: '/user/api/v1/role-able-tenants', message: 'out of order', times: 1 })
  await signIn('groupBoss')
  await button(page, '重试').click()
  await expect(page.getByText(/^今日各商户累计总产量：[\d,]+\.\d\d 方$/)).toBeVisible()
  await expect(page.getByText('全年销售(万元)')).toBeHidden()
  await expect(button(page, '钱江新材搅拌站')).toBeVisible()
  await server.fail({ path: '/boss/api/v1/group/tenants-produce-count', held: true, times: 1 })
  await button(page, '今日').click()
  await server.waitForFaults()
  // A loading overlay would appear only after a delay.
  await page.waitForTimeout(500)
  await expect(page.getByText('加载中......')).toBeHidden()
  await server.recover()
  await button(page, '去年').click()
  await button(page, '泵送量').click()
  await expect(page.getByText(/^去年各商户累计总泵送量：[\d,]+\.\d\d 方$/)).toBeVisible()
})

const pollingErrors: [DemoRole, tile: string, loadedText: string, path: string, message: string][] = [
  ['driver', '', '31号车', '/base/api/v1/car/', '车辆信息有误'],
  ['customer', '', '联系司机', '/bills/api/v1/prd-task-detail', '货单信息有误'],
  ['scheduler', '生产调度', '240520-0034', '/bills/api/v1/prd-task-detail', '货单信息有误'],
]
for (const [role, tile, loadedText, path, message] of pollingErrors) {
  test(`a ${role} sees a repeated polling error only once`, async ({ page, server, signIn }) => {
    await page.clock.install({ time: '2024-05-20T10:00:00+08:00' })
    await server.reset('2024-05-20T10:00:00+08:00')
    await signIn(role)
    if (tile) await button(page, tile).click()
    // The first load succeeds.
    await expect(page.getByText(loadedText).first()).toBeVisible()
    const failure = page.getByRole('alert').filter({ hasText: message })
    const failNextPoll = async () => {
      await server.fail({ path, status: 400, message, times: 1 })
      await page.clock.fastForward(61_000)
      await server.waitForFaults()
      await page.waitForTimeout(100)
    }
    await failNextPoll()
    await expect(failure).toBeVisible()
    await page.clock.fastForward(3000)
    await expect(failure).toBeHidden()
    await failNextPoll()
    await expect(failure).toBeHidden()
  })
}
