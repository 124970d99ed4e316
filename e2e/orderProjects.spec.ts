import type { Page } from '@playwright/test'
import { demoMobileNo } from '../devserver/accounts'
import { button, choose, fill } from './fields'
import { expect, test, type Server } from './fixtures'

const row = (page: Page, text: string) => page.getByRole('button').filter({ hasText: text })

/** Fills in the order guide, which must be open, and places the order. */
async function placeOrder(page: Page, part: string): Promise<void> {
  await choose(page, '浇筑方式', '自卸')
  await button(page, '下一步').click()
  await fill(page, '施工部位', part)
  await fill(page, '预约供货方量', '60')
  await choose(page, '强度编号', 'C30')
  await button(page, '下一步').click()
  await fill(page, '现场联系人', '潘志远')
  await fill(page, '联系方式', '13500000001')
  await button(page, '确认下单').click()
  await expect(page.getByText('创建1个订单成功')).toBeVisible()
  await expect(row(page, '施工部位').first()).toContainText(part)
}

async function getLastOrder(server: Server): Promise<Record<string, unknown> | undefined> {
  const orders = await server.records<Record<string, unknown>>('orders')
  return orders.at(-1)
}

test('a sales manager can search for a contract, and the search is kept for the next order', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('sale')
  await button(page, '我要下单').click()
  await page.getByPlaceholder('*支持查询').fill('游泳馆')
  await expect(page.getByText('搜索结果(0)')).toBeVisible()
  await page.getByPlaceholder('*支持查询').fill('污水')
  await server.fail({ path: '/bills/api/v1/sal-contract/', status: 500, times: 2 })
  await row(page, '闻堰污水处理厂扩建').click()
  await expect(page.getByText('未能解析的错误')).toBeVisible()
  await row(page, '闻堰污水处理厂扩建').click()
  await placeOrder(page, '沉淀池底板')
  expect(await getLastOrder(server)).toMatchObject({
    projectName: '闻堰污水处理厂扩建',
    constructionSite: '沉淀池底板',
  })

  await button(page, '我要下单').click()
  await button(page, '闻堰污水处理厂扩建').click()
  await expect(page.getByText('搜索结果(1)')).toBeVisible()
})

test('a salesman can order under a contract that they have just created', async ({ page, server, signIn }) => {
  const users = await server.records<{ id: string; mobileNo: string; rights: string[] }>('users')
  const salesman = users.find(({ mobileNo }) => mobileNo === demoMobileNo('sale'))
  const rights = salesman?.rights.filter((right) => right !== 'salesman-login.manage')
  await server.change('users', salesman?.id ?? '', { rights })
  await signIn('sale')
  await button(page, '我要下单').click()
  await expect(page.getByText('搜索结果(7)')).toBeVisible()

  await button(page, '创建临时合同').click()
  await button(page, '确认').click()
  await expect(page.getByText('请填写')).toHaveCount(2)
  await expect(page.getByText('运距需大于零')).toBeVisible()
  await fill(page, '客户名称', '城南建筑公司')
  await fill(page, '合同名称', '城南公园')
  await fill(page, '运距', '7')
  await server.fail({ path: '/vantix/webapi/service/pqe/SvcCreateTempContract/', status: 500, times: 1 })
  await button(page, '确认').click()
  await expect(page.getByRole('dialog')).toBeHidden()

  await button(page, '创建临时合同').click()
  await button(page, '确认').click()
  // The app asks before it sends again, because the first request may have created the contract.
  await button(page, '是').click()
  await expect(page.getByText('创建成功')).toBeVisible()
  const creations = (await server.requests()).filter(({ path }) => path.includes('SvcCreateTempContract'))
  expect(creations.at(-1)?.body).toMatchObject({
    customerName: '城南建筑公司',
    projectName: '城南公园',
    distance: '7.0',
  })
  await row(page, '城南公园').click()
  await placeOrder(page, '园路')
  expect(await getLastOrder(server)).toMatchObject({ projectName: '城南公园', constructionSite: '园路' })
})

test('a customer can switch to another project', async ({ page, signIn }) => {
  await signIn('customer')
  await page.getByRole('navigation').getByRole('button', { name: '我的' }).click()
  await expect(row(page, '切换当前工程')).toContainText('湘湖明珠广场二期工程')
  await row(page, '切换当前工程').click()
  await expect(row(page, '当前工程')).toHaveCount(1)
  await row(page, '奥体国际公寓项目').click()
  await expect(page).not.toHaveURL(/changeproject/)
  await page.goBack()
  await expect(row(page, '切换当前工程')).toContainText('奥体国际公寓项目')
})
