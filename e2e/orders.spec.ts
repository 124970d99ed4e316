import type { Page } from '@playwright/test'
import { demoMobileNo } from '../devserver/accounts'
import { pathOf } from '../devserver/app'
import { button } from './fields'
import { expect, tapTwice, test, type Server } from './fixtures'

const card = (page: Page, site: string) => page.getByRole('article').filter({ hasText: site })

/** Creates twenty-five orders of one project; the newest is number 1. */
async function createOrders(server: Server): Promise<void> {
  const users = await server.records<{ id: string; name: string; mobileNo: string }>('users')
  const customer = users.find(({ mobileNo }) => mobileNo === demoMobileNo('customer'))
  const contact = { contactID: customer?.id, name: customer?.name, mobileNo: customer?.mobileNo }
  const site = { contractID: 'garden', projectName: '湖滨花园二期' }
  const people = { constructionManager: [contact], constructionMember: [] }
  const project = { ...site, ...people, state: 'scs_progressing', totalDistances: [] }
  await server.replace('projects', [project])
  const orders = Array.from({ length: 25 }, (_, index) => ({
    ...site,
    taskID: `order ${index + 1}`,
    taskNo: `2405200${String(index + 1).padStart(2, '0')}`,
    constructionSite: `第${index + 1}段`,
    state: 'pts_signing',
    createTime: new Date(Date.UTC(2024, 4, 20, 2, 60 - index)).toISOString(),
    estimatedVolume: 120,
    pourWay: 'ptpw_self_dump',
    strengthNo: 'C30',
    stoneSpecification: '5-25',
    age: 28,
    slump: 180,
    points: 1,
    targetVolume: 30,
    contactName: customer?.name,
    contactMobileNo: customer?.mobileNo,
  }))
  await server.replace('orders', orders)
}

test('the order list restores its scroll position without requests, and shows a copied order at the top', async ({
  page,
  server,
  signIn,
}) => {
  await createOrders(server)
  await signIn('customer')
  await page.getByRole('navigation').getByRole('button', { name: '订单' }).click()
  for (const part of ['第10段', '第20段', '第25段', '第15段']) await card(page, part).scrollIntoViewIfNeeded()
  const position = await card(page, '第15段').boundingBox()
  const countPageRequests = async () =>
    (await server.requests()).filter(({ path }) => path.includes('/prd-task-worker-manager/')).length
  const requestCount = await countPageRequests()

  await card(page, '第15段').click()
  await expect(page.getByText('施工部位:第15段')).toBeVisible()
  await button(page, '返回').click()
  await expect(card(page, '第15段')).toBeVisible()
  const restored = await card(page, '第15段').boundingBox()
  expect(Math.abs((restored?.y ?? 0) - (position?.y ?? 99))).toBeLessThan(1)
  expect(await countPageRequests()).toBe(requestCount)

  await card(page, '第15段').click()
  await button(page, '菜单').click()
  await page.getByRole('menuitem', { name: '拷贝下单' }).click()
  await button(page, '下一步').click()
  await button(page, '确认下单').click()
  await expect(page.getByText('创建1个订单成功')).toBeVisible()
  await expect(page.getByRole('article').first()).toContainText('第15段')
  await expect(page.getByRole('article').first()).toBeInViewport()
  await expect(card(page, '第1段')).toHaveCount(1)
  const orders = await server.records<{ contractID: string }>('orders')
  expect(orders.filter(({ contractID }) => contractID === 'garden')).toHaveLength(26)
})

test('the order list opens at its top if the user goes back before an order is confirmed, but not again later', async ({
  page,
  server,
  signIn,
}) => {
  await createOrders(server)
  await signIn('customer')
  await page.getByRole('navigation').getByRole('button', { name: '订单' }).click()
  for (const part of ['第10段', '第20段']) await card(page, part).scrollIntoViewIfNeeded()
  await card(page, '第20段').click()
  await button(page, '菜单').click()
  await page.getByRole('menuitem', { name: '拷贝下单' }).click()
  await button(page, '下一步').click()
  await server.fail({ path: pathOf('PRD_TASK_SEQUENCE_URL'), method: 'POST', blocked: true })
  await button(page, '确认下单').click()
  await server.waitForFaults()
  await button(page, '返回').click()
  await expect(page.getByText('施工部位:第20段')).toBeVisible()
  await button(page, '返回').click()
  await expect(card(page, '第1段')).toBeInViewport()

  await card(page, '第9段').scrollIntoViewIfNeeded()
  const reload = page.waitForResponse(/prd-task-worker-manager/)
  await server.clearFaultsAfterUse()
  await expect(page.getByText('创建1个订单成功')).toBeVisible()
  await reload
  await expect(card(page, '第9段')).toBeInViewport()
  for (const part of ['第9段', '第15段']) await card(page, part).scrollIntoViewIfNeeded()
  await card(page, '第15段').click()
  await expect(page.getByText('施工部位:第15段')).toBeVisible()
  await button(page, '返回').click()
  await expect(card(page, '第15段')).toBeInViewport()
})

test('a customer who goes back before an order is confirmed is told that it has failed', async ({
  page,
  server,
  signIn,
}) => {
  await createOrders(server)
  await signIn('customer')
  await page.getByRole('navigation').getByRole('button', { name: '订单' }).click()
  await card(page, '第1段').click()
  await button(page, '菜单').click()
  await page.getByRole('menuitem', { name: '拷贝下单' }).click()
  await button(page, '下一步').click()
  await server.fail({ path: pathOf('PRD_TASK_SEQUENCE_URL'), method: 'POST', blocked: true, lost: true })
  await button(page, '确认下单').click()
  await server.waitForFaults()
  await button(page, '返回').click()
  await expect(page.getByText('施工部位:第1段')).toBeVisible()
  await server.clearFaultsAfterUse()
  await expect(page.getByRole('dialog', { name: '我要下单' })).toContainText('可能没有成功，请核对')
})

test('copying an order of another project uses the contract of that order', async ({ page, server, signIn }) => {
  await createOrders(server)
  const [garden] = await server.records<object>('projects')
  await server.add('projects', { ...garden, contractID: 'harbour', projectName: '海港仓库' })
  await signIn('customer')
  await page.getByRole('navigation').getByRole('button', { name: '订单' }).click()
  await expect(card(page, '第1段')).toBeVisible()
  await server.change('orders', 'order 1', { contractID: 'harbour', projectName: '海港仓库' })
  // The project fails to load for the order page, and then for the first attempt to copy the order.
  const path = '/bills/api/v1/sal-contract/'
  await server.fail({ path, status: 400, times: 1 })
  await card(page, '第1段').click()
  await server.clearFaultsAfterUse()
  await server.fail({ path, message: '暂时无法读取', times: 1 })

  const copy = async () => {
    await button(page, '菜单').click()
    await page.getByRole('menuitem', { name: '拷贝下单' }).click()
  }
  await copy()
  await expect(page.getByText('暂时无法读取')).toBeVisible()
  await copy()
  await button(page, '下一步').click()
  await button(page, '确认下单').click()
  await expect(page.getByText('创建1个订单成功')).toBeVisible()
  const orders = await server.records<{ contractID: string }>('orders')
  expect(orders.filter(({ contractID }) => contractID === 'harbour')).toHaveLength(2)
})

test('the order list loads without waiting for the projects, and updates when they change', async ({
  page,
  server,
  signIn,
}) => {
  await createOrders(server)
  const [garden] = await server.records<object>('projects')
  const [order] = await server.records<object>('orders')
  await signIn('customer')
  const title = page.locator('header').getByRole('combobox', { name: '切换' })
  const openList = () => page.getByRole('navigation').getByRole('button', { name: '订单' }).click()
  await expect(page.getByText('湖滨花园二期').first()).toBeVisible()
  await server.fail({ path: '/bills/api/v1/construction-manager-contract', blocked: true, times: 1 })
  await openList()
  await expect(card(page, '第1段').first()).toBeVisible()
  await server.clearFaultsAfterUse()
  await page.getByRole('navigation').getByRole('button', { name: '消息' }).click()

  const harbour = { contractID: 'harbour', projectName: '海港仓库' }
  await server.replace('projects', [{ ...garden, ...harbour }])
  await server.add('orders', { ...order, ...harbour, taskID: 'quay', constructionSite: '码头' })
  await openList()
  await expect(card(page, '码头')).toBeVisible()
  await expect(page.getByRole('article')).toHaveCount(1)
  await expect(title.locator('option:checked')).toHaveText('海港仓库')
})

test('a double tap approves an order and does not revoke the approval', async ({ page, server, signIn }) => {
  await createOrders(server)
  await signIn('scheduler')
  await page.getByText('经营计划').click()
  await card(page, '第1段').first().click()
  await tapTwice(button(page, '审核通过'))
  await expect(button(page, '撤销审核')).toBeEnabled()
  const [order] = await server.records<{ state: string }>('orders')
  expect(order?.state).toBe('pts_arranging')
  await button(page, '撤销审核').click()
  await button(page, '是').click()
  await expect(page.getByText('已经撤销审核')).toBeVisible()
})

test('a filtered list loads its next pages without gaps after orders have left it', async ({
  page,
  server,
  signIn,
}) => {
  await createOrders(server)
  await signIn('sale')
  await button(page, '订单状态').click()
  // These states are selected by default. Deselect them, so that only orders in the state 待审核 remain.
  for (const state of ['待计划', '待配比', '待开盘', '供应中', '暂停中', '已完成']) await button(page, state).click()
  await button(page, '确定').click()
  await expect(page.getByText('总计25单')).toBeVisible()
  for (const site of ['第1段', '第2段']) {
    await card(page, site).first().click()
    await expect(page.getByText(`施工部位:${site}`)).toBeVisible()
    await button(page, '审核通过').click()
    await expect(button(page, '撤销审核')).toBeVisible()
    await button(page, '返回').click()
    await expect(card(page, site)).toHaveCount(0)
  }
  for (const site of ['第12段', '第13段', '第22段', '第25段']) await card(page, site).scrollIntoViewIfNeeded()

  await button(page, '订单状态: 待审核').click()
  await button(page, '重置').click()
  await button(page, '确定').click()
  await expect(card(page, '第1段').first()).toBeVisible()
})

test('the user can leave the page of an order that fails to render', async ({ page, server, signIn }) => {
  await createOrders(server)
  await signIn('sale')
  await card(page, '第1段').first().click()
  await expect(page.getByText('施工部位:第1段')).toBeVisible()
  await button(page, '返回').click()
  await server.changeOne('orders', { taskID: 'order 1' }, { pourWay: 'ptpw_pumping', prdTaskPump: 'no list' })
  const renderError = page.waitForEvent('console', (message) => message.text().includes('TypeError'))
  await card(page, '第1段').first().click()
  await renderError
  await button(page, '返回').click()
  await expect(card(page, '第2段').first()).toBeVisible()
})

test('an order that has changed is not approved before the salesman has seen the change', async ({
  page,
  server,
  signIn,
}) => {
  const orders = await server.records<{ taskID: string; state: string; constructionSite: string }>('orders')
  const order = orders.find(({ state }) => state === 'pts_signing')
  if (!order) throw new Error('there is no order to be approved')
  await server.replace('orders', [{ ...order, estimatedVolume: 96 }])
  await signIn('sale')
  await page.getByRole('button').filter({ hasText: order.constructionSite }).click()
  // Wait for the button, because the list shows the volume, too.
  await expect(button(page, '审核通过')).toBeVisible()
  await expect(page.getByText('96方').first()).toBeVisible()
  await server.change('orders', order.taskID, { estimatedVolume: 333 })
  await button(page, '审核通过').click()
  await expect(page.getByText('已变更，请核对后再提交')).toBeVisible()
  await expect(page.getByText('333方').first()).toBeVisible()
  const isApproved = async () => (await server.requests()).some(({ path }) => path.includes('/approve/'))
  expect(await isApproved()).toBe(false)
  await button(page, '审核通过').click()
  await expect.poll(isApproved).toBe(true)

  // The page collapses remarks, but a changed remark must be shown before the approval is revoked.
  await expect(button(page, '撤销审核')).toBeVisible()
  await server.change('orders', order.taskID, { remark: '门口限高' })
  await button(page, '撤销审核').click()
  await button(page, '是').click()
  await expect(page.getByText('门口限高')).toBeVisible()
  expect((await server.requests()).some(({ path }) => path.includes('/unapprove/'))).toBe(false)
})

test('a desktop shows orders in columns and restores the scroll position', async ({ page, server, signIn }) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await createOrders(server)
  await signIn('scheduler')
  await page.getByText('经营计划').click()
  await card(page, '第10段').scrollIntoViewIfNeeded()
  await card(page, '第20段').scrollIntoViewIfNeeded()
  const [first, second] = [await card(page, '第17段').boundingBox(), await card(page, '第18段').boundingBox()]
  expect(second?.y).toBe(first?.y)

  await card(page, '第20段').click()
  await expect(page.getByRole('heading', { name: '订单详情' })).toBeVisible()
  await button(page, '返回').click()
  await expect(card(page, '第17段')).toBeInViewport()
  expect((await card(page, '第17段').boundingBox())?.y).toBeCloseTo(first?.y ?? 0, 0)
})

test('going back from a waybill shows the same part of the order page', async ({ page, signIn }) => {
  await signIn('customer')
  await button(page, /-0034$/).click()
  const lastWaybill = page.locator('.kro-waybill-list .row').last()
  await lastWaybill.click()
  await expect(page).toHaveURL(/waybillinfo$/)
  await button(page, '返回').click()
  await expect(lastWaybill).toBeInViewport()
})
