import type { Page } from '@playwright/test'
import { expect, test } from './fixtures'

const NOW = '2024-05-20T10:00:00+08:00'
const CHANGED = '订单已变更，请核对后再提交'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => page.getByRole('group', { name, exact: true })
const confirm = (page: Page) =>
  page
    .locator('.kro-bottom-btn')
    .getByRole('button', { name: /^确[定认]$/ })
    .click()

async function choose(page: Page, name: string, option: string): Promise<void> {
  await field(page, name).getByRole('button').click()
  await button(page, option).click()
}

test('two dispatchers on one order undo nothing of each other', async ({ server, person }) => {
  await server.setTime(NOW)
  const [mine, other] = await Promise.all([person('scheduler', { now: NOW }), person('severalPlants', { now: NOW })])
  await other.getByRole('button', { name: /湘湖混凝土有限公司$/ }).click()
  const [project] = await server.records<{ contractID: string }>('projects')
  await server.replace('orders', [
    {
      taskID: 'slab',
      taskNo: 'D240520-001',
      contractID: project?.contractID,
      projectName: '湖滨花园二期',
      constructionSite: '3层梁板',
      state: 'pts_progressing',
      pourWay: 'ptpw_self_dump',
      strengthNo: 'C30',
      createTime: NOW,
      estimatedTime: '2024-05-20T12:00:00+08:00',
      etCustomerEnd: '2024-05-20T18:00:00+08:00',
      estimatedVolume: 120,
      targetVolume: 35,
      arrangeTime: '2024-05-20T18:00:00+08:00',
      scheduledCa: 110,
      scheduledEcph: 30,
      prdTaskMixer: [{ mixerID: (await server.records<{ mixerID: string }>('plants'))[0]?.mixerID }],
    },
  ])
  for (const page of [mine, other]) {
    await page.getByText('生产计划', { exact: true }).click()
    await page.getByRole('button').filter({ hasText: '3层梁板' }).click()
    await button(page, '变更安排').click()
  }
  const sent = async (verb: string) =>
    (await server.requests()).filter(({ path }) => path.endsWith(`/${verb}/slab`)).map(({ body }) => body)

  await choose(other, '安排开盘时间', '21:00')
  await confirm(other)
  await expect(button(other, '开盘')).toBeVisible()

  await field(mine, '备注').getByRole('textbox').fill('走南门')
  await confirm(mine)
  await expect(mine.getByText(CHANGED)).toBeVisible()
  await expect(mine.getByText('2024-05-20 21:00（原2024-05-20 18:00）')).toBeVisible()
  await expect(field(mine, '安排开盘时间').getByRole('button')).toHaveText('21:00')
  expect(await sent('rearrange')).toHaveLength(1)
  await confirm(mine)
  await expect(button(mine, '开盘')).toBeVisible()
  expect((await sent('rearrange'))[1]).toMatchObject({ arrangeTime: '2024-05-20T21:00:00+08:00', remark: '走南门' })

  // Who calls off an order that waits for its opening does not call off a supply that has begun.
  await button(mine, '菜单').click()
  await mine.getByRole('menuitem', { name: '取消订单' }).click()
  await choose(mine, '责任方', '施工方')
  await field(mine, '取消原因').getByRole('button').click()
  await mine.getByRole('dialog').getByRole('button').first().click()
  await button(other, '开盘').click()
  await confirm(other)
  await expect(other.getByText('供应中').first()).toBeVisible()
  await confirm(mine)
  await expect(mine.getByText('状态已变更，请查看最新状态')).toBeVisible()
  await expect(mine.getByText('供应中（原待开盘）')).toBeVisible()
  expect(await sent('cancel')).toEqual([])
})

test('a salesman approves no more than he has read', async ({ page, server, signIn }) => {
  const orders = await server.records<{ taskID: string; state: string; constructionSite: string }>('orders')
  const order = orders.find(({ state }) => state === 'pts_signing')
  if (!order) throw new Error('there is no order to be approved')
  await server.replace('orders', [{ ...order, estimatedVolume: 96 }])
  await signIn('sale')
  await page.getByRole('button').filter({ hasText: order.constructionSite }).click()
  // The list shows the volume, too: only the order's own page has the button.
  await expect(button(page, '审核通过')).toBeVisible()
  await expect(page.getByText('96方').first()).toBeVisible()
  await server.change('orders', order.taskID, { estimatedVolume: 333 })
  await button(page, '审核通过').click()
  await expect(page.getByText(CHANGED)).toBeVisible()
  await expect(page.getByText('333方').first()).toBeVisible()
  const isApproved = async () => (await server.requests()).some(({ path }) => path.includes('/approve/'))
  expect(await isApproved()).toBe(false)
  await button(page, '审核通过').click()
  await expect.poll(isApproved).toBe(true)
})
