import type { Page } from '@playwright/test'
import { demoMobileNo, type DemoRole } from '../devserver/accounts'
import { button, choose, field, fill } from './fields'
import { expect, pullDown, test, type Server } from './fixtures'

const NOW = '2024-05-20T08:00:00+08:00'
const MINUTE_MS = 60_000

const record = (page: Page, text: string) => page.getByRole('button').filter({ hasText: text })
const message = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title })
const openPage = (page: Page, name: string) => page.getByRole('navigation').getByRole('button', { name }).click()
const closeDialog = (page: Page) => page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
/** Taps the button below the form, not that of a dialog. */
const confirm = (page: Page) => page.locator('.kro-bottom-btn').getByRole('button', { name: '确定' }).click()

/** Reduces the plant to one truck and one site, and removes all orders, waybills and messages. */
async function preparePlant(server: Server): Promise<void> {
  await server.setTime(NOW)
  const users = await server.records<{ id: string; mobileNo: string }>('users')
  const driver = users.find(({ mobileNo }) => mobileNo === demoMobileNo('driver'))?.id
  const [site] = await server.records<object>('projects')
  const truck = (await server.records<{ driverID: string }>('cars')).find(({ driverID }) => driverID === driver)
  for (const kind of ['orders', 'waybills', 'messages']) await server.replace(kind, [])
  await server.replace('projects', [{ ...site, contractID: 'garden' }])
  await server.replace('cars', [{ ...truck, state: 'scst_in', capacityNominal: 12, lastTaskDetailID: '' }])
}

test('an order passes from role to role, and each role sees the changes of the previous ones', async ({
  server,
  signInOnNewPhone,
}) => {
  test.slow()
  await preparePlant(server)
  const signIn = (role: DemoRole) => signInOnNewPhone(role, { now: NOW })

  const customer = await signIn('customer')
  await openPage(customer, '订单')
  await button(customer, '我要下单').click()
  await choose(customer, '浇筑方式', '自卸')
  await button(customer, '下一步').click()
  await fill(customer, '施工部位', '门厅')
  await fill(customer, '预约供货方量', '20')
  await choose(customer, '强度编号', 'C30')
  await button(customer, '下一步').click()
  await button(customer, '确认下单').click()
  await expect(record(customer, '门厅')).toContainText('待审核')

  const salesman = await signIn('sale')
  await expect(record(salesman, '门厅')).toContainText(/预约供货方量:\s*20方/)
  await record(salesman, '门厅').click()
  await button(salesman, '审核通过').click()
  await expect(button(salesman, '撤销审核')).toBeVisible()

  const dispatcher = await signIn('scheduler')
  await dispatcher.getByText('生产计划', { exact: true }).click()
  await expect(record(dispatcher, '门厅')).toContainText(/审核供货方量:\s*20方/)
  await record(dispatcher, '门厅').click()
  await button(dispatcher, '安排生产').click()
  await field(dispatcher, '安排开盘日期').getByRole('button').click()
  await dispatcher.getByRole('dialog').getByText('20', { exact: true }).click()
  await closeDialog(dispatcher)
  await choose(dispatcher, '安排开盘时间', '12:00')
  await fill(dispatcher, '安排供货方量', '20')
  await fill(dispatcher, '安排供货速度', '30')
  await choose(dispatcher, '开启楼号', '1号线')
  await closeDialog(dispatcher)
  await confirm(dispatcher)
  await expect(button(dispatcher, '变更安排')).toBeVisible()

  await server.advanceTime(6 * MINUTE_MS)
  const chemist = await signIn('lab')
  await button(chemist, '配比安排').click()
  await expect(record(chemist, '门厅')).toContainText('已启用')
  await record(chemist, '门厅').click()
  await expect(button(chemist, '停用1号线生产配方')).toBeVisible()

  await openPage(customer, '消息')
  await expect(message(customer, '开盘确认')).toContainText('门厅计划05-20 12:00开盘，供货20方')
  await button(customer, '开盘确认').click()
  await expect(field(customer, '供货速度').getByRole('textbox')).toHaveValue('30')
  await button(customer, '确认消息').click()
  await expect(message(customer, '开盘确认')).toContainText('已阅')

  await pullDown(dispatcher)
  await button(dispatcher, '开盘').click()
  await expect(dispatcher.getByText('王海涛已确认')).toBeVisible()
  // The form proposes the whole order, but the dispatcher starts with one truck.
  await expect(field(dispatcher, '初始报方').getByRole('textbox')).toHaveValue('20')
  await fill(dispatcher, '初始报方', '10')
  await confirm(dispatcher)
  await expect(dispatcher.getByText('供应中').first()).toBeVisible()

  // By now the truck is loaded and on its way.
  await server.advanceTime(25 * MINUTE_MS)
  const driver = await signIn('driver')
  const task = driver.locator('.kro-task-panel')
  await expect(task).toContainText(/10\s*方混凝土.*湘湖明珠广场二期工程/)
  await button(driver, '货单二维码').click()
  await expect(driver.getByRole('img', { name: /二维码$/ })).toBeVisible()
  await button(driver, '返回').click()
  await button(driver, '卸料').click()
  await driver.getByRole('dialog').getByRole('button', { name: '是' }).click()
  await expect(driver.locator('header .state')).toHaveText('施工中')

  await openPage(customer, '首页')
  await expect(customer.getByText(/^\d+ 李大勇/)).toBeVisible()
  await button(customer, '追加').click()
  await expect(customer.getByText('新累计报方为20方')).toBeVisible()
  await button(customer, '提交回报申请').click()
  await expect(customer.getByText('方量回报成功')).toBeVisible()
  await button(customer, '追加').click()
  await button(customer, '提交回报申请').click()
  await expect(customer.getByText(/^10分钟内只能回报1次/)).toBeVisible()
  await button(customer, '返回').click()
  await button(customer, '签收').click()
  await fill(customer, '签收方量', '8')
  await button(customer, '方量多送').click()
  await button(customer, '提交').click()
  await button(customer, '确认').click()
  await expect(customer.getByText('剩退料回报成功')).toBeVisible()
  await pullDown(driver, 400)
  await expect(task).toContainText(/签收方量:\s*8方/)

  await button(dispatcher, '返回').click()
  await button(dispatcher, '返回').click()
  await openPage(dispatcher, '消息')
  await expect(message(dispatcher, '剩退料回报')).toContainText('该货单签收8方,剩退料2方')
  await expect(message(dispatcher, '方量回报申请')).toContainText('累计报方为20')

  // By now the plant has sent the truck again, and it has returned.
  await server.advanceTime(300 * MINUTE_MS)
  await openPage(customer, '订单')
  await expect(record(customer, '门厅')).toContainText(/完成方量:\s*18方.*已完成/)
  await openPage(customer, '货单')
  await expect(customer.getByText('本月发2车20.0方，签18.0方')).toBeVisible()

  const codes = await server.records<{ quickResponseCodeID: string }>('qrCodes')
  const url = `/?phone=android&scan=${codes.at(-1)?.quickResponseCodeID}`
  const finance = await signInOnNewPhone('finance', { now: NOW, url })
  await button(finance, '货单对账').click()
  await button(finance, '开始扫描').click()
  await expect(finance.getByText(/签收方量:\s*8方/)).toBeVisible()
  await button(finance, '确认并结束').click()
  await expect(finance.getByRole('article')).toContainText('已对账')

  const boss = await signIn('boss')
  await expect(boss.getByText('累计实际生产方量:20方')).toBeVisible()
})
