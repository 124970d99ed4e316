import type { Page } from '@playwright/test'
import { demoMobileNo } from '../devserver/accounts'
import type { User } from '../devserver/world/types'
import { button } from './fields'
import { expect, openApp, pullDown, test, type Server } from './fixtures'

const NOW = '2020-05-20T14:30:00+08:00'
const ago = (minutes: number) => new Date(Date.parse(NOW) - minutes * 60_000).toISOString()

const title = (page: Page, name: string) => page.getByRole('banner').getByText(name, { exact: true })
const slide = (page: Page, taskNo: string) => page.locator('.kro-order-slide', { hasText: taskNo })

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
const waybill = (number: number, taskID: string, state: string) => ({
  ...garden,
  taskID,
  state,
  taskDetailID: `load ${number}`,
  taskDetailNo: `LOAD${number}`,
  createTime: ago(number),
  carID: `truck ${number}`,
  carNo: `0${number}`,
  carPlateNumber: `浙A0000${number}`,
  driverName: `司机${number}`,
  driverMobileNo: `1370000000${number}`,
  totalVolume: 10 + number,
})

/** Creates a site with three orders, of which the oldest has two trucks, and a waybill of another site. */
async function prepareSite(page: Page, server: Server): Promise<void> {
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
    ['scst_delivering', 'scst_unloading'].map((state, index) => ({ ...truck, carID: `truck ${index + 1}`, state })),
  )
}

test("a customer's home screen keeps the selected order and truck after a reload, and offers to go on duty for it", async ({
  page,
  server,
  signIn,
}) => {
  await prepareSite(page, server)
  await signIn('customer')
  await expect(title(page, '屋面')).toBeVisible()
  await expect(page.getByText('当前没有运送车辆')).toBeVisible()

  await button(page, '第3页').click()
  await expect(title(page, '底板')).toBeVisible()
  await expect(page.getByText('02 司机2 LOAD2')).toBeVisible()
  // The next slides become visible during a swipe. They don't show the volume of this order.
  await expect(slide(page, 'NO-slab')).toContainText('在途11')
  await expect(slide(page, 'NO-wall')).toContainText('在途…')
  for (const truck of ['01', '02']) await expect(page.locator('.kro-map-label', { hasText: truck })).toHaveCount(1)
  await expect(button(page, '小票')).toBeEnabled()
  await button(page, '车辆列表').click()
  await button(page, '01 - 浙A00001 - 司机1').click()
  await expect(page.getByText('01 司机1 LOAD1')).toBeVisible()
  await expect(button(page, '小票')).toBeDisabled()
  await button(page, '联系司机').click()
  await expect(page.getByRole('link', { name: '司机1(司机)' })).toHaveAttribute('href', 'tel:13700000001')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toBeHidden()

  await server.fail({ path: '/bills/api/v1/prd-task-detail', message: 'out of order' })
  await page.reload()
  await expect(page.getByText('车辆信息加载失败')).toBeVisible()
  await expect(page.getByText('调度员:')).toBeVisible()
  await server.clearFaultsAfterUse()
  await button(page, '重试').click()
  await expect(page.getByText('01 司机1 LOAD1')).toBeVisible()

  await server.add('orders', order('stairs', '楼梯', 0))
  await pullDown(page, 440)
  await expect(page.getByText('4/4')).toBeInViewport()
  await expect(title(page, '底板')).toBeVisible()
  await expect(page.getByText('01 司机1 LOAD1')).toBeVisible()

  await button(page, '当班').click()
  await expect(page.getByText('顾建华（13500000002）正在当班，确定成为订单NO-slab的现场联系人？')).toBeVisible()
  // If another user has gone on duty meanwhile, nothing is sent. The next tap shows that user's name.
  await server.change('orders', 'slab', { contactName: '何丽', contactMobileNo: '13500000003', strengthNo: 'C35' })
  await button(page, '确认').click()
  await expect(page.getByText('现场联系人已变更，请核对后再提交')).toBeVisible()
  await expect(page.getByText('C35')).toBeVisible()
  await button(page, '当班').click()
  await expect(page.getByText('何丽（13500000003）正在当班，确定成为订单NO-slab的现场联系人？')).toBeVisible()
  await button(page, '确认').click()
  await expect(button(page, '休班')).toBeVisible()

  await page.getByText('LOAD1').click()
  await expect(page).toHaveURL(/#\/waybillinfo$/)
  await button(page, '返回').click()
  await expect(title(page, '底板')).toBeVisible()
  await expect(page.getByText('01 司机1 LOAD1')).toBeVisible()
  await expect(page.getByText('4/4')).toBeInViewport()

  // The orders stay when the projects fail to load, also after a restart.
  await server.fail({ path: '/bills/api/v1/construction-manager-contract', message: 'out of order' })
  await server.fail({ path: '/bills/api/v1/contact-active-contract', message: 'out of order' })
  // The message disappears quickly, so start waiting for it before the pull.
  const errorShown = page.waitForFunction(() => document.body.textContent?.includes('加载失败'))
  await pullDown(page, 440)
  await errorShown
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

test('a customer can sign only for loads of their own site, by number or QR code', async ({ page, server, signIn }) => {
  await prepareSite(page, server)
  const code = (number: number) => ({
    quickResponseCodeID: `code ${number}`,
    relationResourceId: `load ${number}`,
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

test('a customer is offered the truck that has been unloading longest, then the next, unless they choose one', async ({
  page,
  server,
  signIn,
}) => {
  await prepareSite(page, server)
  await server.change('waybills', 'load 1', { state: 'ptds_unloading', startUnloadTime: ago(20) })
  await server.change('waybills', 'load 2', { startUnloadTime: ago(5) })
  await server.add('waybills', { ...waybill(4, 'slab', 'ptds_delaying'), arriveTime: ago(25) })
  for (const number of [5, 6]) await server.add('waybills', waybill(number, 'wall', 'ptds_delivering'))
  await signIn('customer')
  await button(page, '第3页').click()
  await expect(page.getByText('01 司机1 LOAD1')).toBeVisible()
  await button(page, '签收').click()
  // Another truck leaves the plant. It is the newest, but it is not at the site yet.
  await server.add('waybills', waybill(0, 'slab', 'ptds_delivering'))
  await button(page, '提交').click()
  await button(page, '确认').click()
  await expect(page.getByText('02 司机2 LOAD2')).toBeVisible()

  await button(page, '车辆列表').click()
  await button(page, '01 - 浙A00001 - 司机1 - 已签收11方').click()
  await button(page, '签收').click()
  await button(page, '提交').click()
  await expect(page.getByText('01号车，已签收11方，确定重新满签11方？')).toBeVisible()
  await button(page, '取消').click()
  await button(page, '返回').click()
  await expect(page.getByText('01 司机1 已签收11方')).toBeVisible()
  await button(page, '货单').click()
  await expect(page.getByText('发货方量:11方,已签收11方')).toBeVisible()
  await button(page, '首页').click()

  // The chosen truck stays selected until a colleague signs for it, even if the customer chooses another order's truck.
  await button(page, '车辆列表').click()
  await button(page, '04 - 浙A00004 - 司机4').click()
  await expect(page.getByText('04 司机4 LOAD4')).toBeVisible()
  await button(page, '第2页').click()
  await button(page, '05 - 浙A00005 - 司机5').click()
  await expect(page.getByText('05 司机5 LOAD5')).toBeVisible()
  await button(page, '第3页').click()
  await expect(page.getByText('04 司机4 LOAD4')).toBeVisible()
  await server.change('waybills', 'load 4', { signVolume: 14 })
  await pullDown(page, 440)
  await expect(page.getByText('02 司机2 LOAD2')).toBeVisible()

  // The customer corrects the signature.
  await button(page, '04 - 浙A00004 - 司机4 - 已签收14方').click()
  await button(page, '签收').click()
  await button(page, '减少').first().click()
  await button(page, '方量多送').click()
  await button(page, '提交').click()
  await button(page, '确认').click()
  await expect(page.getByText('02 司机2 LOAD2')).toBeVisible()
})
