import type { Page } from '@playwright/test'
import { demoMobileNo } from '../devserver/accounts'
import { button } from './fields'
import { expect, test } from './fixtures'

const NOW = '2024-05-20T10:00:00+08:00'

const row = (page: Page, text: string) => page.getByRole('button').filter({ hasText: text })

test('a driver reports a problem with an auxiliary task, starts it and finishes it', async ({
  page,
  server,
  signIn,
}) => {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  const users = await server.records<{ id: string; mobileNo: string }>('users')
  const driver = users.find(({ mobileNo }) => mobileNo === demoMobileNo('driver'))
  const task = { typeName: '转运砂浆', driverID: driver?.id, mixingCarNo: '08', createTime: NOW, updateTime: NOW }
  await server.replace('auxiliaryBills', [
    { ...task, auxiliaryID: 'bill', auxiliaryNo: 'FZ01', state: 'pas_new' },
    { ...task, auxiliaryID: 'gone', auxiliaryNo: 'FZ02', state: 'pas_cancelled' },
  ])
  await signIn('driver')
  await page.getByRole('navigation').getByRole('button', { name: '辅助单' }).click()
  await row(page, 'FZ02').click()
  await expect(page.getByText('取消原因 : 未填写')).toBeVisible()
  await expect(button(page, '开始任务')).toBeHidden()
  await button(page, '返回').click()

  await row(page, 'FZ01').click()
  await expect(page.getByText('订单编号')).toBeHidden()
  await button(page, '异常反馈').click()
  await button(page, '发送').click()
  await expect(page.getByText('确定请求取消辅助单？')).toBeVisible()
  await button(page, '是').click()
  await expect(page.getByText('消息发送成功')).toBeVisible()
  const reports = (await server.requests()).filter(
    ({ method, path }) => method === 'POST' && path.endsWith('/prd-task-msg'),
  )
  expect(reports.at(-1)?.body).toMatchObject({
    subtaskID: 'bill',
    type: 'report_apply_driverauxiliarybill_cancel',
    body: '轮胎炸了。请求取消辅助单。',
  })
  await button(page, '开始任务').click()
  await expect(page.locator('[aria-current=step]')).toHaveText('工作中')
  await button(page, '完成任务').click()
  await expect(page.locator('[aria-current=step]')).toHaveText('已完成')
  await button(page, '返回').click()
  await expect(row(page, 'FZ01')).toContainText('已完成')
})
