import type { Page } from '@playwright/test'
import { demoMobileNo, type DemoRole } from '../devserver/accounts'
import { button, choose, field, fill } from './fields'
import { expect, test, type Server } from './fixtures'

const NOW = '2024-05-20T10:00:00+08:00'

const openList = (page: Page) => page.getByRole('navigation').getByRole('button', { name: '订单' }).click()

/** Creates a project of the customer and the salesman, without orders. */
async function prepareSite(page: Page, server: Server): Promise<void> {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  const users = await server.records<{ id: string; name: string; mobileNo: string }>('users')
  const findUser = (role: DemoRole) => users.find(({ mobileNo }) => mobileNo === demoMobileNo(role))
  const customer = findUser('customer')
  const project = {
    contractID: 'garden',
    projectName: '湖滨花园二期',
    projectShortName: '湖滨花园',
    state: 'scs_progressing',
    constructionManager: [{ contactID: customer?.id, name: customer?.name, mobileNo: customer?.mobileNo }],
    constructionMember: [],
    salesman: [{ userID: findUser('sale')?.id }],
    totalDistances: [{ contractTotalDistID: 'main', name: '主线', totalDist: 12 }],
  }
  await server.replace('projects', [project])
  await server.replace('orders', [])
}

test('a customer orders two parts of one pour', async ({ page, server, signIn }) => {
  await prepareSite(page, server)
  await signIn('customer')
  await openList(page)
  // This search would hide the new orders, so ordering clears it.
  await page.getByPlaceholder('订单编号').fill('2层')
  await server.fail({ path: '/base/api/v1/features', status: 500, times: 2 })
  await button(page, '我要下单').click()
  await expect(page.getByText('湖滨花园二期')).toBeVisible()

  await choose(page, '浇筑方式', '泵送')
  await expect(field(page, '预约开盘日期')).toContainText('2024-05-22')
  await button(page, '下一步').click()
  for (const text of ['固定泵不能为空', '汽车泵不能为空', '订单信息填写有误']) {
    await expect(page.getByText(text)).toBeVisible()
  }
  await choose(page, '汽车泵', '1台')
  await fill(page, '泵车臂长', '37')
  await button(page, '下一步').click()

  await fill(page, '施工部位', '3层梁板')
  await fill(page, '预约供货方量', '120')
  await choose(page, '强度编号', 'C30')
  // A lost connection leaves the form as it is, and the features can be loaded again.
  await server.fail({ path: '/base/api/v1/features', lost: true })
  await button(page, '点击编辑特性').click()
  await expect(page.getByText('没有数据')).toBeVisible()
  await server.clearFaultsAfterUse()
  await button(page, '取消').click()
  await button(page, '点击编辑特性').click()
  await button(page, '抗渗P6').click()
  await button(page, '确定').click()
  await expect(page.getByRole('status').filter({ hasText: '抗渗P6' })).toBeVisible()
  await button(page, '添加部位').click()
  await fill(page, '施工部位', '3层梁板')
  await expect(page.getByText('当前部位已存在, 不能重复创建')).toBeVisible()
  await expect(field(page, '施工部位').getByRole('textbox')).toHaveValue('')
  // If the mouse is released beside a part, its menu stays closed.
  await button(page, '部位1').hover()
  await page.mouse.down()
  await page.mouse.move(0, 0)
  await page.waitForTimeout(500)
  await page.mouse.up()
  await expect(page.getByRole('menuitem', { name: '复制' })).toBeHidden()
  // The app asks before it discards the first part, even though the second is still empty.
  await button(page, '返回').click()
  await button(page, '返回').click()
  await button(page, '继续填写').click()
  await button(page, '下一步').click()
  await fill(page, '施工部位', '3层柱')
  await fill(page, '预约供货方量', '30')
  // After a reload the guide continues at the same step.
  await page.reload()
  await expect(field(page, '施工部位').getByRole('textbox')).toHaveValue('3层柱')
  await button(page, '下一步').click()

  // Going back keeps the input.
  await page.goBack()
  await expect(field(page, '施工部位').getByRole('textbox')).toHaveValue('3层柱')
  await button(page, '下一步').click()

  await expect(page.getByText('共2个订单，150方')).toBeInViewport()
  await button(page, '确认下单').click()
  await expect(page.getByText('创建2个订单成功')).toBeVisible()
  await expect(page.getByRole('button').filter({ hasText: '施工部位' })).toHaveText([/3层梁板.*120方/, /3层柱.*30方/])
  const sent = (await server.requests()).filter(({ method, path }) => method === 'POST' && path.includes('prd-task'))
  expect(sent).toHaveLength(1)
  expect(sent[0]?.body).toMatchObject({
    tasks: [
      { contractID: 'garden', constructionSite: '3层梁板', estimatedVolume: 120, strengthNo: 'C30', points: 1 },
      { contractID: 'garden', constructionSite: '3层柱', estimatedVolume: 30, strengthNo: 'C30', points: 1 },
    ],
    truckMountedPumpCount: 1,
    etCustomerBegin: '2024-05-22T06:00:00+08:00',
    etCustomerEnd: '2024-05-23T06:00:00+08:00',
  })
})

test('an order that was filled in before midnight is not sent if its date can no longer be booked', async ({
  page,
  server,
  signIn,
}) => {
  await prepareSite(page, server)
  await page.clock.setFixedTime('2024-05-20T23:50:00+08:00')
  await signIn('customer')
  await openList(page)
  await button(page, '我要下单').click()
  await choose(page, '浇筑方式', '自卸')
  await fill(page, '施工部位', '3层梁板')
  await fill(page, '预约供货方量', '120')
  await choose(page, '强度编号', 'C30')
  await button(page, '下一步').click()
  await expect(page.getByText('2024-05-21')).toBeVisible()

  await page.clock.setFixedTime('2024-05-21T00:10:00+08:00')
  await page.reload()
  await button(page, '确认下单').click()
  await expect(field(page, '预约开盘日期')).toContainText('2024-05-21')
  await expect(field(page, '预约开盘日期')).toContainText('该日期已不能预约，请重新选择')
  const sent = (await server.requests()).filter(({ method, path }) => method === 'POST' && path.includes('prd-task'))
  expect(sent).toEqual([])
})

test('a salesman changes and approves the orders of a sequence after a first attempt was refused', async ({
  page,
  server,
  signIn,
}) => {
  await prepareSite(page, server)
  const order = {
    contractID: 'garden',
    projectName: '湖滨花园二期',
    state: 'pts_signing',
    pourWay: 'ptpw_pumping',
    prdTaskPump: [{ type: 'ptpt_car', quantity: 1 }],
    prdTaskTotalDist: null,
    pumpArm: 37,
    strengthNo: 'C30',
    stoneSpecification: '5-25',
    age: 28,
    slump: 160,
    slumpDeviation: 30,
    targetVolume: 35,
    contactName: '王海涛',
    contactMobileNo: '13800000004',
    estimatedTime: '2024-05-22T06:00:00+08:00',
    etCustomerEnd: '2024-05-23T06:00:00+08:00',
    createTime: NOW,
    prdSequenceTask: { sid: 'pour' },
  }
  await server.replace('orders', [
    { ...order, taskID: 'slab', taskNo: '240520-0001', constructionSite: '3层梁板', estimatedVolume: 120 },
    { ...order, taskID: 'column', taskNo: '240520-0002', constructionSite: '3层柱', estimatedVolume: 30 },
  ])
  await server.replace('sequences', [{ sid: 'pour', sequenceTask: [{ taskSid: 'slab' }, { taskSid: 'column' }] }])
  await signIn('sale')
  const row = (part: string) => page.getByRole('button').filter({ hasText: part })
  await row('3层梁板').click()
  await button(page, '审核').click()
  const approve = async () => {
    await button(page, '确认审核').click()
    await expect(page.getByText('一起下单的其他订单也会审核通过：3层柱，是否继续?')).toBeVisible()
    await button(page, '是').click()
  }

  await button(page, '下一步').click()
  await fill(page, '审核供货方量', '118')
  await button(page, '返回').click()
  await button(page, '返回').click()
  await expect(page.getByText('放弃审核?')).toBeVisible()
  await button(page, '继续填写').click()
  await button(page, '下一步').click()
  await button(page, '下一步').click()
  await server.fail({ path: '/ibase/api/v1/prd-task-sequence/actions/approve', message: 'order state error', times: 1 })
  await approve()
  // The app shows the same text for refused approvals and cancellations.
  await expect(page.getByText('订单当前状态不允许取消')).toBeVisible()
  await expect(page.getByText('118方')).toBeVisible()
  // The customer changes the position of the site, and another user approves the second order separately. This step
  // shows only whether the site has a position, so the app has to point out the change.
  await server.change('orders', 'slab', { prdTaskGeofence: { center: [120.2, 30.1], radius: 500 } })
  await server.change('orders', 'column', { state: 'pts_arranging' })
  await approve()
  await expect(page.getByText('120.20000,30.10000，半径500米')).toBeVisible()
  await expect(page.getByText('待计划（原待审核）')).toBeVisible()
  await server.change('orders', 'column', { state: 'pts_signing' })
  await button(page, '确认审核').click()
  await expect(page.getByText('待审核（原待计划）')).toBeVisible()
  await approve()
  await expect(page.getByText('修改2个订单成功，并审核通过')).toBeVisible()

  await expect(button(page, '撤销审核')).toBeVisible()
  await button(page, '返回').click()
  await expect(row('3层梁板')).toContainText('待计划')
  await expect(row('3层柱')).toContainText('待计划')
  const orders = await server.records<{ taskID: string; ecaSalesman: number }>('orders')
  expect(orders.find(({ taskID }) => taskID === 'slab')?.ecaSalesman).toBe(118)
})

test("the form keeps its input if the calendar's chunk fails to load and the page reloads", async ({
  page,
  context,
  server,
  signIn,
}) => {
  await prepareSite(page, server)
  let isBlocked = true
  await page.route(/assets\/KroDayPicker/, (route) => (isBlocked ? route.abort() : route.continue()))
  await signIn('customer')
  await openList(page)
  await button(page, '我要下单').click()
  await choose(page, '浇筑方式', '自卸')
  await fill(page, '施工部位', '3层梁板')

  const day = field(page, '预约开盘日期').getByRole('button')
  await context.setOffline(true)
  await day.click()
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await context.setOffline(false)
  page.once('domcontentloaded', () => (isBlocked = false))
  await day.click()
  await expect(page.getByText('已恢复您未提交的内容')).toBeVisible()
  await expect(field(page, '施工部位').getByRole('textbox')).toHaveValue('3层梁板')
  await day.click()
  await expect(page.getByRole('dialog', { name: '选择日期' })).toBeVisible()
})

test('the app asks before it discards a restored draft, even if the form has not loaded yet', async ({
  page,
  server,
  signIn,
}) => {
  const part = (number: number) => button(page, `部位${number}`)
  await signIn('customer')
  await openList(page)
  await page.getByRole('article').filter({ hasText: '4#楼底板' }).first().click()
  await button(page, '修改').click()
  await button(page, '下一步').click()
  await part(2).click()
  await fill(page, '施工部位', '4#楼集水井')
  await part(1).click()
  await server.fail({ path: '/user/api/v1/config', lost: true })
  await page.reload()
  await expect(button(page, '重试')).toBeVisible()
  await button(page, '返回').click()
  await button(page, '继续填写').click()
  await server.clearFaultsAfterUse()
  await button(page, '重试').click()
  await part(2).click()
  await expect(field(page, '施工部位').getByRole('textbox')).toHaveValue('4#楼集水井')
})
