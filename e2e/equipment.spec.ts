import type { Page } from '@playwright/test'
import { demoMobileNo } from '../devserver/accounts'
import { repairUserID } from '../devserver/gateways/users'
import type { Repair } from '../devserver/world/plantTypes'
import type { User } from '../devserver/world/types'
import { button, field } from './fields'
import { expect, openApp, pullDown, simulateReconnect, test, type Server } from './fixtures'

const NOW = '2024-05-20T10:00:00+08:00'
const SERVICE = '/vantix/webapi/service/pqe/EqmKro'

const card = (page: Page, number: string) =>
  page.getByRole('article').filter({ has: page.getByText(number, { exact: true }) })

/**
 * Creates two devices with the same name, two users with the same name, and repair 123. The tests add a repair
 * 12, which the app must not confuse with 123.
 */
async function prepareWorkshop(page: Page, server: Server): Promise<User> {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  const user = (await server.records<User>('users')).find(({ mobileNo }) => mobileNo === demoMobileNo('equipment'))
  if (!user) throw new Error('the equipment account does not exist')
  await server.add('users', { ...user, id: 'namesake', mobileNo: '13700009999' })
  await server.replace('devices', [
    { sid: 'belt 1', deviceNo: 'SB01', deviceName: '皮带机' },
    { sid: 'belt 2', deviceNo: 'SB02', deviceName: '皮带机' },
  ])
  await server.replace('repairs', [repair('123', { maintainUser: user.id })])
  return user
}

const repair = (deviceMaintainNo: string, fields: Partial<Repair> = {}): Partial<Repair> => ({
  sid: `repair ${deviceMaintainNo}`,
  deviceMaintainNo,
  deviceSid: 'belt 1',
  maintainType: 'edmmt_other',
  maintainPart: '托辊',
  remark: '',
  serviceUser: null,
  auditUser: null,
  createTime: NOW,
  state: 'edms_waiting_maintain',
  ...fields,
})

/** Taps the form's own button, not that of a dialog which is just closing. */
const confirm = (page: Page) => page.locator('.kro-bottom-btn').getByRole('button', { name: '确认' }).click()

/** Goes back to the home screen and opens another list. */
async function openList(page: Page, tile: string): Promise<void> {
  await button(page, '返回').click()
  await button(page, tile).click()
}

async function choose(page: Page, name: string, option: string): Promise<void> {
  await field(page, name).getByRole('button').click()
  await page.getByRole('dialog').getByRole('button', { name: option, exact: true }).click()
}

async function getRequestBodies(server: Server, service: string): Promise<(Record<string, unknown> | undefined)[]> {
  return (await server.requests()).filter(({ path }) => path === `${SERVICE}${service}/`).map(({ body }) => body)
}

test('a repair request needs a unique number, and is assigned to the selected people', async ({
  page,
  server,
  signIn,
}) => {
  const { id, mobileNo } = await prepareWorkshop(page, server)
  await signIn('equipment')
  await button(page, '我的送修').click()
  await button(page, '新建送修单').click()
  await confirm(page)
  await expect(page.getByText('该项不能为空')).toHaveCount(4)
  expect(await getRequestBodies(server, 'CreateMaintain')).toEqual([])

  const number = field(page, '送修单号').getByRole('textbox')
  await number.fill('123')
  await choose(page, '送修设备', '皮带机 (SB02)')
  await choose(page, '故障类型', '正常损耗')
  await field(page, '维修部位').getByRole('textbox').fill('轴承')
  await confirm(page)
  await expect(page.getByText('该送修单号已存在')).toBeVisible()
  await number.fill('12')
  await server.fail({ path: `${SERVICE}CreateMaintain`, lost: true })
  await confirm(page)
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await expect(page.getByText('该送修单号已存在')).toBeHidden()
  await server.clearFaultsAfterUse()
  await confirm(page)
  await expect(page.getByText('新建送修单成功')).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: '确认' }).click()
  await expect(card(page, '12')).toContainText(/皮带机.*轴承.*待维修/)

  await openList(page, '承修派单')
  await server.fail({ path: '/user/api/v1/user/kro-user-list', blocked: true })
  await card(page, '12').click()
  await expect(page.getByText('SB02')).toBeVisible()
  await button(page, '承修安排').click()
  await expect(page.getByText('派单信息请填写完整')).toBeVisible()
  expect(await getRequestBodies(server, 'ModifyMaintain')).toEqual([])
  await field(page, '承修人').getByRole('button').click()
  await expect(page.getByRole('dialog')).toContainText('加载中')
  await server.clearFaultsAfterUse()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: `蒋师傅 (${mobileNo.slice(-4)})` })
    .click()
  await choose(page, '验收人', '蒋师傅 (9999)')
  // Reloading the repair keeps what the user has chosen.
  await page.locator('.scroll-container').evaluate((page) => page.scrollTo(0, 0))
  await pullDown(page)
  await expect(page.getByText('加载完成')).toBeVisible()
  await expect(field(page, '承修人')).toContainText('蒋师傅')
  await button(page, '承修安排').click()
  await expect(page.getByText('派单成功')).toBeVisible()
  await expect(card(page, '12')).toContainText('已安排')
  await expect(card(page, '123')).toContainText('待安排')
  expect(await getRequestBodies(server, 'ModifyMaintain')).toMatchObject([
    { serviceUserId: id, auditUserId: 'namesake' },
  ])

  const users = await server.records<User>('users')
  const [repairer, inspector] = ['丁卫东', '周晓燕'].map((name) => users.find((other) => other.name === name)?.id)
  await server.change('repairs', 'repair 123', { serviceUser: repairer, auditUser: inspector })
  await server.fail({ path: '/user/api/v1/user/kro-user-list', lost: true, times: 4 })
  await card(page, '123').click()
  await server.waitForFaults()
  await simulateReconnect(page)
  await expect(field(page, '验收人')).toContainText('周晓燕')
  await server.change('repairs', 'repair 123', { remark: '轴承发烫' })
  await button(page, '承修安排').click()
  await expect(page.getByText('已变更，请核对后再提交')).toBeVisible()
  await expect(page.getByText('轴承发烫（原')).toBeVisible()
  await button(page, '承修安排').click()
  await expect(page.getByText('派单成功')).toBeVisible()
  expect((await getRequestBodies(server, 'ModifyMaintain')).at(-1)).toMatchObject({
    serviceUserId: repairer,
    auditUserId: inspector,
    remark: '轴承发烫',
  })
})

test('a repair is completed, rejected, repeated and accepted', async ({ page, server, signIn }) => {
  const { id } = await prepareWorkshop(page, server)
  await server.add('repairs', repair('12', { serviceUser: id, auditUser: id }))
  await signIn('equipment')
  await button(page, '我的承修').click()
  await expect(card(page, '12')).toBeVisible()
  // A different list in another tab must not affect this one.
  const other = await page.context().newPage()
  await openApp(other)
  await button(other, '我的送修').click()
  await expect(other.getByText('我的送修单')).toBeVisible()
  await other.close()
  await server.fail({ path: `${SERVICE}QueryMaintainList`, blocked: true })
  await card(page, '12').click()
  await expect(page.getByText('SB01')).toBeVisible()
  await server.clearFaultsAfterUse()
  await server.fail({ path: `${SERVICE}ServiceUserStart`, lost: true })
  await button(page, '承修开始').click()
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await server.clearFaultsAfterUse()
  await button(page, '承修开始').click()
  await finishWork(page, server, '更换轴承')

  await openList(page, '我的验收')
  await card(page, '12').click()
  await expect(page.getByText('更换轴承')).toBeVisible()
  await button(page, '验收不通过').click()
  await expect(page.getByRole('alert').filter({ hasText: '验收不通过意见不能为空' }).first()).toBeVisible()
  expect(await getRequestBodies(server, 'AuditUser')).toEqual([])
  await field(page, '验收意见').getByRole('textbox').fill('仍有异响')
  await button(page, '验收不通过').click()
  await expect(card(page, '12')).toContainText('验收不通过')

  await openList(page, '我的承修')
  await card(page, '12').click()
  await expect(page.getByText('仍有异响')).toBeVisible()
  await button(page, '重新维修').click()
  await finishWork(page, server, '重新对中')

  await openList(page, '我的验收')
  await card(page, '12').click()
  await expect(page.getByText('重新对中')).toBeVisible()
  await button(page, '验收通过').click()
  await expect(card(page, '12')).toContainText('已验收')
  expect(await getRequestBodies(server, 'AuditUser')).toMatchObject([
    { auditUserSid: repairUserID(id), auditRemark: '仍有异响', state: 'edms_acceptance_not_pass' },
    { auditUserSid: repairUserID(id), auditRemark: '验收通过', state: 'edms_acceptance_pass' },
  ])
})

async function finishWork(page: Page, server: Server, analysis: string): Promise<void> {
  await expect(card(page, '12')).toContainText('维修中')
  const before = (await getRequestBodies(server, 'ServiceUserEnd')).length
  await card(page, '12').click()
  await button(page, '承修完成').click()
  await expect(page.getByRole('alert').filter({ hasText: '承修故障分析不能为空' }).first()).toBeVisible()
  expect(await getRequestBodies(server, 'ServiceUserEnd')).toHaveLength(before)
  await field(page, '承修故障分析').getByRole('textbox').fill(analysis)
  await button(page, '承修完成').click()
  await expect(card(page, '12')).toContainText('待验收')
}

test('changing a repair request keeps its device and clears its assignment, and deleting it removes no other', async ({
  page,
  server,
  signIn,
}) => {
  const { id } = await prepareWorkshop(page, server)
  await server.add('repairs', repair('12', { maintainUser: id, deviceSid: 'belt 2', serviceUser: id, auditUser: id }))
  await server.add('repairs', repair('121', { maintainUser: id }))
  await signIn('equipment')
  await button(page, '维修管理').click()
  await card(page, '12').click()
  await expect(page.getByText('SB02')).toBeVisible()

  // The list of devices fails to load, but the request keeps its device.
  await server.fail({ path: `${SERVICE}QueryDeviceList`, message: 'busy' })
  await button(page, '修改送修单').click()
  await expect(page.getByText('送修单修改后需要重新安排承修人和验收人')).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: '确认' }).click()
  await expect(field(page, '送修设备').getByRole('button')).toContainText('皮带机')
  await field(page, '故障描述').getByRole('textbox').fill('跑偏')
  await confirm(page)
  await expect(page.getByText('修改送修单成功')).toBeVisible()
  await expect(page.getByText('跑偏')).toBeVisible()
  await expect(page.getByText('承修人')).toBeHidden()
  expect(await getRequestBodies(server, 'ModifyMaintain')).toMatchObject([
    { sid: 'repair 12', deviceSid: 'belt 2', remark: '跑偏', serviceUserId: null, auditUserId: null },
  ])

  // Going forward in the browser leads to the same request, not to a new one.
  await page.goForward()
  await expect(page.getByRole('heading', { name: '修改送修单' })).toBeVisible()
  await expect(field(page, '故障描述').getByRole('textbox')).toHaveValue('跑偏')

  // The app asks before it removes people who have been assigned meanwhile.
  await server.change('repairs', 'repair 12', { serviceUser: id, auditUser: id })
  await confirm(page)
  await expect(page.getByText('已变更，请核对后再提交')).toBeVisible()
  await confirm(page)
  const question = page.getByRole('dialog').filter({ hasText: '送修单修改后需要重新安排承修人和验收人' })
  await question.getByRole('button', { name: '取消' }).click()
  expect(await getRequestBodies(server, 'ModifyMaintain')).toHaveLength(1)
  await confirm(page)
  await server.change('repairs', 'repair 12', { state: 'edms_maintaining' })
  await question.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('状态已变更，请查看最新状态')).toBeVisible()
  await expect(page.getByText('维修中')).toBeVisible()
  await server.change('repairs', 'repair 12', { state: 'edms_waiting_maintain' })
  await pullDown(page)

  // If the repair begins while the change is being sent, the app does not report a failure.
  await button(page, '修改送修单').click()
  await question.getByRole('button', { name: '确认' }).click()
  await server.fail({ path: `${SERVICE}ModifyMaintain`, blocked: true })
  await confirm(page)
  await server.waitForFaults()
  await server.change('repairs', 'repair 12', { state: 'edms_maintaining' })
  await server.clearFaults()
  await expect(page.getByText('维修中')).toBeVisible()
  await expect(page.getByText('状态已变更，请查看最新状态')).toBeVisible()
  await expect(page.getByText('修改送修单失败')).toBeHidden()
  await server.change('repairs', 'repair 12', { state: 'edms_waiting_maintain' })
  await pullDown(page)

  await button(page, '删除送修').click()
  await page.getByRole('dialog').getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('送修单已删除')).toBeVisible()
  await expect(card(page, '12')).toBeHidden()
  expect((await server.records<Repair>('repairs')).map((repair) => repair.deviceMaintainNo)).toEqual(['123', '121'])

  // A request that another user has deleted cannot be loaded again.
  await card(page, '121').click()
  await expect(button(page, '删除送修')).toBeVisible()
  await server.replace('repairs', [])
  await button(page, '删除送修').click()
  await page.getByRole('dialog').getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('状态已变更，请查看最新状态')).toBeVisible()
  await expect(page).toHaveURL(/#\/repairmanage$/)
})

test('repairs load in pages, and each list keeps its own search', async ({ page, server, signIn }) => {
  const { id } = await prepareWorkshop(page, server)
  const arranged = { serviceUser: id, auditUser: id }
  await server.replace(
    'repairs',
    Array.from({ length: 15 }, (_, index) =>
      repair(`R${index + 1}`, {
        maintainUser: id,
        ...(index % 2 && arranged),
        ...(index === 14 && { ...arranged, state: 'edms_maintaining' }),
      }),
    ),
  )
  await signIn('equipment')
  await button(page, '承修派单').click()
  await expect(page.getByText('共记15单')).toBeVisible()
  await page.getByText(/加载中|已经到底了/).scrollIntoViewIfNeeded()
  await expect(page.getByRole('article')).toHaveCount(15)
  await expect(page.getByText('已经到底了')).toBeVisible()

  await button(page, '维修状态').click()
  for (const state of ['待安排', '已安排']) await page.getByRole('dialog').getByText(state, { exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('共记14单')).toBeVisible()

  await openList(page, '我的送修')
  await page.getByPlaceholder('送修单编号').fill('R7')
  await expect(page.getByText('共记1单')).toBeVisible()
  await openList(page, '我的验收')
  await expect(page.getByPlaceholder('送修单编号')).toHaveValue('')
  await expect(page.getByText('共记8单')).toBeVisible()
  await openList(page, '我的送修')
  await expect(page.getByPlaceholder('送修单编号')).toHaveValue('R7')
  await expect(page.getByText('共记1单')).toBeVisible()
})

test('the patrol pages show the scanned device and all patrol projects, even without tasks', async ({
  page,
  server,
  signIn,
}) => {
  const projects = Array.from({ length: 12 }, (_, index) => ({ name: index ? `${index}号楼巡检` : '搅拌楼巡检' }))
  await server.replace('patrolProjects', projects)
  await server.replace('patrolTasks', [])
  await openApp(page, '/?phone=android&scan=SB01#/')
  await signIn('equipment')
  await expect(button(page, '维修管理')).toBeVisible()
  await page.evaluate(() => (location.hash = '#/patrolscan'))
  await expect(page.getByText('扫描结果：SB01')).toBeVisible()
  await button(page, '报修').click()
  await expect(page.getByText('报修 正在建设中......')).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: '确认' }).click()
  await button(page, '返回').click()

  await button(page, '第2页').click()
  await button(page, '我的巡检').click()
  await expect(page.getByText('搅拌楼巡检')).toBeVisible()
  await page.getByText('加载中...', { exact: true }).scrollIntoViewIfNeeded()
  await expect(page.getByText('11号楼巡检')).toBeVisible()
  await expect(page.getByText('暂没有巡检任务！')).toBeVisible()
})

declare global {
  interface Window {
    /** Audio tracks that the page has received from the microphone. */
    microphoneTracks: MediaStreamTrack[]
    /** Grants the pending microphone permission. Only the first request is granted without this call. */
    grantMicrophone: () => void
  }
}

test('leaving the recording page turns off the microphone, even if the permission is granted afterwards', async ({
  page,
  signIn,
}) => {
  await page.addInitScript(() => {
    window.microphoneTracks = []
    let permission: Promise<void> | undefined
    navigator.mediaDevices.getUserMedia = async () => {
      await permission
      permission = new Promise((resolve) => (window.grantMicrophone = resolve))
      const context = new AudioContext()
      const sound = context.createMediaStreamDestination()
      const tone = context.createOscillator()
      tone.connect(sound)
      tone.start()
      window.microphoneTracks.push(...sound.stream.getTracks())
      return sound.stream
    }
  })
  const states = () => page.evaluate(() => window.microphoneTracks.map(({ readyState }) => readyState))
  await signIn('equipment')
  await expect(button(page, '维修管理')).toBeVisible()
  await page.evaluate(() => (location.hash = '#/patrolmanage'))
  await button(page, '开始录音').click()
  await expect(page.getByText('start')).toBeVisible()
  await expect(page.getByText('录音大小(字节):').locator('..')).toContainText(/[1-9]/)
  expect(await states()).toEqual(['live'])
  await button(page, '返回').click()
  await expect.poll(states).toEqual(['ended'])

  await page.evaluate(() => (location.hash = '#/patrolmanage'))
  await button(page, '开始录音').click()
  await button(page, '返回').click()
  await expect(button(page, '维修管理')).toBeVisible()
  await page.evaluate(() => window.grantMicrophone())
  await expect.poll(states).toEqual(['ended', 'ended'])
})
