import type { Page } from '@playwright/test'
import { demoMobileNo, type DemoRole } from '../devserver/accounts'
import type { Fault } from '../devserver/faults'
import { button } from './fields'
import { expect, openApp, pullDown, simulateReconnect, test, type Server } from './fixtures'
import { enlargeText, findTextProblems, setTextScale } from './largeText'

const NOW = '2020-05-20T14:30:00+08:00'
const PLANT_POSITION = '120.2144,30.1532'
const ago = (minutes: number) => new Date(Date.parse(NOW) - minutes * 60_000).toISOString()
const confirm = (page: Page) => page.getByRole('dialog').getByRole('button', { name: '是' }).click()

async function openAppAtPlant(page: Page, server: Server): Promise<void> {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  await openApp(page, `/?phone=android&position=${PLANT_POSITION}`)
}

async function getUserId(server: Server, role: DemoRole): Promise<string> {
  const users = await server.records<{ id: string; mobileNo: string }>('users')
  return users.find(({ mobileNo }) => mobileNo === demoMobileNo(role))?.id ?? ''
}

test('a driver goes on duty, delivers a load, reports the truck as ready and goes off duty', async ({
  page,
  server,
  signIn,
}) => {
  await openAppAtPlant(page, server)
  const driver = await getUserId(server, 'driver')
  const truck = { species: 'scsp_mixer', driverIDs: driver, driverID: '', surplusAmount: 0, lastTaskDetailID: '' }
  const other = { carID: 'other', code: '05', state: 'scst_in', driverID: 'other', readyTime: ago(5) }
  await server.replace('cars', [
    { ...truck, carID: 'mine', code: '08', state: 'scst_offduty' },
    { ...truck, ...other, driverIDs: 'other', onDutyDriverName: '钱伟' },
  ])
  const completed = { state: 'ptds_completed', driverID: driver }
  await server.replace('waybills', [
    { ...completed, taskDetailID: 'first', totalVolume: 10, endProductionTime: ago(2 * 24 * 60) },
    { ...completed, taskDetailID: 'second', totalVolume: 8, endProductionTime: ago(24 * 60) },
    { ...completed, taskDetailID: 'third', totalVolume: 6, endProductionTime: ago(120) },
  ])
  await server.replace('orders', [
    { taskID: 'slab', contractID: 'garden', state: 'pts_suspending', projectName: '湖滨花园' },
  ])

  const state = page.locator('header .state')
  const task = page.locator('.kro-task-panel')
  const updateAndRefresh = async (waybill: object, car: object) => {
    await server.change('waybills', 'load', waybill)
    await server.change('cars', 'mine', car)
    await pullDown(page, 400)
  }

  await signIn('driver')
  await expect(state).toHaveText('休班中')
  // The home screen shows an accepted change before its data has been reloaded.
  const slowReload: Fault = { path: '/ibase/api/v1/prd-task-detail-driver', blocked: true }
  await server.fail(slowReload)
  await button(page, '当班').click()
  await confirm(page)
  await expect(state).toHaveText('就绪中')
  await server.clearFaultsAfterUse()
  await expect(page.getByRole('listitem')).toHaveText([/^1\s*05\s*钱伟/, /^2\s*08\s*李大勇\s*进场时间 05-20 14:30$/])

  // A part that fails to load can be retried, while the other parts are shown.
  await server.fail({ path: '/base/api/v1/mixing-truck-queue', message: 'out of order' })
  await page.reload()
  await expect(page.getByText('1号线')).toBeVisible()
  await server.clearFaultsAfterUse()
  await button(page, '重试').click()
  await expect(page.getByRole('listitem')).toHaveCount(2)

  await server.add('waybills', {
    taskDetailID: 'load',
    taskDetailNo: 'NO7',
    taskID: 'slab',
    driverID: driver,
    carID: 'mine',
    carNo: '08',
    mixerID: 'line',
    mixerName: '1号线',
    projectName: '湖滨花园',
    constructionSite: '3#楼板',
    totalVolume: 9,
    distance: 12.5,
    createTime: NOW,
  })
  await updateAndRefresh({ state: 'ptds_waiting' }, { state: 'scst_queuing', lastTaskDetailID: 'load' })
  await expect(state).toHaveText('排队中')
  await expect(task).toContainText('派单中')
  await expect(task).toContainText(/排队次序\s*08\s*共1辆/)

  const progress = { taskDetailCompute: { estimatedArrivalTime: 12, distanceLeft: 5 } }
  await updateAndRefresh(
    { state: 'ptds_delivering', endProductionTime: ago(40), ...progress },
    { state: 'scst_delivering' },
  )
  await expect(task).toContainText('湖滨花园')
  await expect(task).toContainText('12分钟内')
  const totals = ['本月车次4车', '本月方量33方', '今日车次2车', '今日方量15方']
  await expect(page.locator('header dl > div')).toHaveText(totals)

  // In a truck's phone holder the screen is in landscape.
  const portrait = page.viewportSize() ?? { width: 375, height: 667 }
  await page.setViewportSize({ width: portrait.height, height: portrait.width })
  await expect(task.getByText('湖滨花园')).toBeInViewport({ ratio: 1 })
  await page.setViewportSize(portrait)

  await button(page, '地图').click()
  await button(page, '开始导航').click()
  await expect(page).toHaveURL(/mapnavigation$/)
  await button(page, '返回').click()
  await button(page, '统计').click()

  await button(page, '货单二维码').click()
  await expect(page.getByRole('img', { name: '货单NO7二维码' })).toBeVisible()
  await button(page, '返回').click()

  await button(page, 'NO7').click()
  await expect(page.getByRole('heading', { name: '湖滨花园', level: 1 })).toBeVisible()
  await button(page, '卸料开始').click()
  await confirm(page)
  await expect(page.getByText('开始卸料', { exact: true })).toBeVisible()
  await server.fail(slowReload)
  await button(page, '返回').click()
  await expect(state).toHaveText('施工中')
  await server.clearFaultsAfterUse()
  await button(page, '剩退').click()
  await expect(page).toHaveURL(/waybillsurplus$/)
  await button(page, '返回').click()

  // A truck can break down while it carries a load.
  await updateAndRefresh({}, { state: 'scst_maintenance' })
  await expect(state).toHaveText('维护中')
  await updateAndRefresh({ state: 'ptds_returning' }, { state: 'scst_returning' })
  await expect(state).toHaveText('回程中')
  await server.fail(slowReload)
  await button(page, '就绪').click()
  await confirm(page)
  await expect(page.getByText('确定恢复车辆?')).toBeVisible()
  await expect(state).toHaveText('暂停中')
  await server.clearFaultsAfterUse()
  await confirm(page)
  await expect(state).toHaveText('就绪中')

  await server.fail({ path: '/base/api/v1/car/mine', message: 'out of order' })
  await button(page, '休班').click()
  await expect(page.getByText('out of order')).toBeVisible()
  // The message may come from the home screen, which reloads the truck, too. The button is enabled when its own request
  // has failed.
  await expect(button(page, '休班')).toBeEnabled()
  await server.clearFaults()
  await button(page, '休班').click()
  await confirm(page)
  await expect(state).toHaveText('休班中')
  await expect(task).toContainText('暂无任务')
})

test('with large text, the driver sees the destination without scrolling', async ({ page, signIn }) => {
  await enlargeText(page, 1)
  await openApp(page, `/?phone=android&position=${PLANT_POSITION}`)
  await signIn('driver')
  const destination = page.locator('.kro-task-panel .route li').last()
  const getBottom = async () => (await destination.boundingBox().then((box) => box && box.y + box.height)) ?? Infinity
  const getButtonTop = async () => (await button(page, '卸料开始').boundingBox())?.y ?? 0
  for (const scale of [1.3, 1.5]) {
    await setTextScale(page, scale)
    await expect(destination).toBeInViewport({ ratio: 1 })
    expect(await getBottom()).toBeLessThan(await getButtonTop())
  }
})

test('a driver sees their own row of a long queue', async ({ page, server, signIn }) => {
  await openAppAtPlant(page, server)
  const driver = await getUserId(server, 'driver')
  await server.replace('waybills', [])
  const getTruck = (place: number) => {
    const driverID = place === 13 ? driver : `driver${place}`
    const fields = {
      carID: `${place}`,
      code: `${place}`,
      driverID,
      driverIDs: driverID,
      onDutyDriverName: `司机${place}`,
    }
    return { ...fields, species: 'scsp_mixer', state: 'scst_in', readyTime: ago(60 - place) }
  }
  await server.replace(
    'cars',
    Array.from({ length: 16 }, (_, index) => getTruck(index + 1)),
  )
  await signIn('driver')
  await expect(page.getByText('司机13')).toBeInViewport({ ratio: 1 })
  await expect(page.getByText('司机1', { exact: true })).not.toBeInViewport()
})

test('with the largest text size, the buttons cover no part of the trip below the map', async ({ page, signIn }) => {
  await enlargeText(page, 2)
  await openApp(page, `/?phone=android&position=${PLANT_POSITION}`)
  await signIn('driver')
  await button(page, '地图').click()
  await expect(button(page, '开始导航')).toBeVisible()
  expect(await findTextProblems(page)).toEqual([])
})

test('a material driver joins the weighbridge queue automatically on arrival, and can finish after weighing', async ({
  page,
  server,
  signIn,
}) => {
  await openAppAtPlant(page, server)
  const weights = { grossWeight: 45_000, tareWeight: 15_000, netWeight: 30_000 }
  const times = { createTime: Date.parse(NOW), deliveryTime: Date.parse(ago(30)), updateTime: Date.parse(NOW) }
  await server.replace('receipts', [
    {
      ...weights,
      ...times,
      sid: 'sand',
      driverMobile: demoMobileNo('materialDriver'),
      driverName: '赵根生',
      plateNumber: '浙A3K581',
      inventoryName: '砂场A区',
      state: 'mrs_transportation',
      stateContent: '运输中',
      estimatedArrivalTime: Date.parse(ago(-30)),
    },
  ])
  const state = page.locator('header .state')
  const getStateChanges = async () =>
    (await server.requests()).filter(({ path }) => path.includes('ModifyMaterialReceiptState'))

  await signIn('materialDriver')
  await expect(page.getByText('0辆车等待卸料')).toBeVisible()
  await expect(page.locator('.kro-task-panel')).toContainText(/30\.00\s*吨/)
  await button(page, '排队过磅').click()
  await button(page, '确认').click()
  await expect(page.getByText('您尚未在搅拌站内，不能排队过磅')).toBeVisible()
  expect(await getStateChanges()).toHaveLength(0)

  // The truck has now arrived: the server calculates its GPS position from this time, and the app prefers this position to
  // the phone's.
  await server.change('receipts', 'sand', { estimatedArrivalTime: Date.parse(ago(1)) })
  await pullDown(page, 400)
  await expect(page.getByText('开始排队过磅')).toBeVisible()
  await expect(state).toHaveText('等待中')
  await expect(page.getByRole('listitem')).toHaveText(/^1\s*浙A3K581\s*赵根生\s*到达时间 14:30$/)
  expect(await getStateChanges()).toHaveLength(1)

  await server.change('receipts', 'sand', { state: 'mrs_back', stateContent: '返程中' })
  await pullDown(page, 400)
  await button(page, '完成货单').click()
  await expect(page.getByText('过磅皮重需要大于0才能完成货单')).toBeVisible()
  await server.change('receipts', 'sand', { mixerTareWeight: 15_020 })
  await pullDown(page, 400)
  await expect(page.getByText('15.02吨')).toBeVisible()
  await button(page, '完成货单').click()
  await button(page, '确认').click()
  await expect(state).toHaveText('就绪中')
  await expect(button(page, '拍照')).toBeVisible()
})

test('a driver can start unloading after a first attempt failed offline', async ({ page, server, signIn }) => {
  const now = '2024-05-20T10:00:00+08:00'
  await page.clock.setFixedTime(now)
  await server.reset(now)
  await openApp(page, `/?phone=android&position=${PLANT_POSITION}`)
  await signIn('driver')
  const unload = async () => {
    await button(page, '卸料').click()
    await button(page, '手动选择泵车、泵工').click()
    await button(page, '确认').click()
  }
  await expect(button(page, '卸料')).toBeEnabled()
  await page.context().setOffline(true)
  await unload()
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await button(page, '取消').click()

  // Meanwhile the truck has arrived at the site. If the server starts at `now`, the demo driver's load always has this
  // number.
  await server.changeOne('waybills', { taskDetailNo: '2405200342' }, { state: 'ptds_delaying' })
  await page.context().setOffline(false)
  await pullDown(page, 400)
  await unload()
  await expect(page.getByText('开始卸料', { exact: true })).toBeVisible()
  await expect(page.locator('header .state')).toHaveText('施工中')
})

test("the page of the driver's waybill shows offline what the home screen has loaded", async ({
  page,
  server,
  signIn,
}) => {
  const now = '2024-05-20T10:00:00+08:00'
  await page.clock.setFixedTime(now)
  await server.reset(now)
  await openApp(page, `/?phone=android&position=${PLANT_POSITION}`)
  await signIn('driver')
  const tab = (name: string) => page.getByRole('navigation').getByRole('button', { name })
  // The list has an older version of the waybill.
  await tab('货单').click()
  await expect(page.getByRole('article').first()).toContainText('2405200342')
  await server.changeOne('waybills', { taskDetailNo: '2405200342' }, { totalVolume: 7.5 })
  await tab('首页').click()
  await expect(page.locator('.kro-task-panel')).toContainText('7.5')

  await server.fail({ path: '/', lost: true })
  await button(page, '2405200342').click()
  await expect(page.getByText('信息加载失败')).toBeVisible()
  await expect(page.getByText('发货方量:7.5方')).toBeVisible()
})

test("the driver's home screen applies the plant's settings even if they failed to load at first", async ({
  page,
  server,
  signIn,
}) => {
  const now = '2024-05-20T10:00:00+08:00'
  await page.clock.setFixedTime(now)
  await server.reset(now)
  await server.change('configs', 'app-waybill-action-unloading-must-scan-qrcode', { value: true })
  await server.fail({ path: '/user/api/v1/config', lost: true })
  await openApp(page, `/?phone=android&position=${PLANT_POSITION}`)
  await signIn('driver')
  await expect(button(page, '卸料')).toBeEnabled()
  await expect(button(page, '休班')).toBeHidden()
  await server.clearFaultsAfterUse()
  await button(page, '卸料').click()
  await expect(page.getByText('无效泵车,请重新扫码？')).toBeVisible()
  await expect(page.getByText('手动选择泵车、泵工')).toBeHidden()
  await simulateReconnect(page)
  await expect(page.getByText('休班', { exact: true })).toBeVisible()
})
