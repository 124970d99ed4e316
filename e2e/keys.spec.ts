import type { Locator, Page } from '@playwright/test'
import { DEMO_PASSWORD, demoMobileNo, type DemoRole } from '../devserver/accounts'
import { button } from './fields'
import { expect, test } from './fixtures'

const NOW = '2024-05-20T10:00:00+08:00'

const order = {
  contractID: 'garden',
  projectName: '湖滨花园二期',
  state: 'pts_arranging',
  pourWay: 'ptpw_self_dump',
  strengthNo: 'C30',
  createTime: NOW,
  estimatedTime: '2024-05-20T12:00:00+08:00',
  estimatedVolume: 120,
}
const material = (kind: string, quantity: number) => ({
  sid: kind,
  material: kind,
  containWater: 0,
  containStone: 0,
  useQuantityAdjustment: 0,
  sysMaterial: { type: `smt_${kind}`, typeName: kind, name: kind },
  useQuantityTheory: quantity,
  useQuantityDesign: quantity,
  useQuantityProduction: quantity,
})

const recipe = {
  taskProportionSid: 'mix',
  taskID: '3层梁板',
  mixerID: '1号楼',
  mixerName: '1号楼',
  type: 'ptp_concrete_production',
  state: 'ptps_disabled',
  data: [material('concrete', 300), material('flyash', 100), material('additive', 8), material('water', 170)],
}

test.use({ viewport: { width: 1440, height: 900 } })

test('people at a desk plan an order and change its mix design without a mouse', async ({ browser, page, server }) => {
  test.slow()
  await server.setTime(NOW)
  await server.replace('projects', [{ contractID: 'garden', projectName: order.projectName }])
  const parts = ['承台', '1层柱', '2层柱', '3层梁板', '屋面']
  const orders = parts.map((part, at) => ({
    ...order,
    taskID: part,
    taskNo: `D240520-00${at}`,
    constructionSite: part,
    arrangeTime: '2024-05-20T15:20:00+08:00',
  }))
  await server.replace('orders', orders)
  const row = (of: Page) => of.getByRole('button', { name: '3层梁板' })
  const planned = async () =>
    (await server.records<{ taskID: string; state: string }>('orders')).find(({ taskID }) => taskID === '3层梁板')

  await signInByKeys(page, 'scheduler')
  await open(button(page, '生产计划'))
  await open(row(page))
  await open(button(page, '安排生产'))

  await open(page.getByRole('button', { name: '安排开盘日期' }))
  await expect(page.getByRole('dialog', { name: '选择日期' })).toBeVisible()
  // From the arranged day to one of the next month.
  await press(page, 'ArrowDown', 'ArrowDown', 'ArrowRight', 'Enter')
  await expect(page.getByRole('button', { name: '安排开盘日期 2024-06-04' })).toBeFocused()
  await open(page.getByRole('button', { name: '安排开盘时间' }))
  // From the usual 06:00 on, because 15:20 is none of the list's.
  await press(page, 'ArrowDown', 'ArrowDown', 'ArrowDown', 'Enter')
  await expect(page.getByRole('button', { name: '安排开盘时间 08:00' })).toBeFocused()
  await open(page.getByRole('button', { name: '开启楼号' }))
  await press(page, 'ArrowDown', 'ArrowDown', 'ArrowUp', 'Enter', 'Escape')
  await expect(page.getByRole('button', { name: '开启楼号 1号线' })).toBeFocused()
  await moveTo(page.getByRole('textbox', { name: '安排供货方量' }), 'Shift+Tab')
  await page.keyboard.type('150')
  await press(page, 'Enter')
  await page.keyboard.type('35')
  await press(page, 'Enter', 'Enter')
  await expect(button(page, '确定')).toBeFocused()
  expect((await planned())?.state).toBe('pts_arranging')
  await press(page, 'Enter')
  await expect(button(page, '变更安排')).toBeVisible()
  expect(await planned()).toMatchObject({ scheduledCa: 150, scheduledEcph: 35 })
  await open(button(page, '返回'), 'Shift+Tab')
  await expect(row(page)).toBeFocused()

  const { type, state } = recipe
  await server.change('orders', '3层梁板', { state: 'pts_progressing', prdTaskProportion: [{ type, state }] })
  await server.replace('recipes', [recipe])
  const lab = await (await browser.newContext()).newPage()
  await signInByKeys(lab, 'lab')
  await open(button(lab, '配比安排'))
  await open(row(lab))
  await open(button(lab, '修改1号楼生产配方'))
  const design = (name: string) => lab.getByRole('textbox', { name: `${name}设计用量` })
  await moveTo(design('concrete'), 'Shift+Tab')
  await lab.keyboard.type('310')
  await press(lab, 'Enter')
  await lab.keyboard.type('95')
  await press(lab, 'Enter')
  await expect(design('concrete')).toHaveValue('310')
  await expect(design('flyash')).toHaveValue('95')
  // The admixture follows the cement, and its new quantity is selected.
  await expect(design('additive')).toBeFocused()
  await lab.keyboard.type('9')
  await press(lab, 'Enter', 'Enter')
  await expect(design('additive')).toHaveValue('9')
  await press(lab, 'Enter')
  await open(lab.getByRole('dialog', { name: '确认保存1号楼配比信息' }).getByRole('button', { name: '确认' }))
  await expect(lab.getByText('修改1号楼配比成功')).toBeVisible()
  // The message goes by itself; until then, Tab leads nowhere.
  await expect(lab.getByText('修改1号楼配比成功')).toBeHidden()
  await open(button(lab, '返回'), 'Shift+Tab')
  await expect(row(lab)).toBeFocused()
})

test('at the login page, Tab leads from the number to the password, and an arrow to earlier numbers', async ({
  page,
}) => {
  const numbers = [demoMobileNo('driver'), demoMobileNo('lab')]
  await page.addInitScript((number) => {
    localStorage.setItem('phoneNumberHistory', JSON.stringify({ visible: false, number }))
  }, numbers)
  await page.goto('/')
  await open(button(page, '同意'))
  const phone = page.getByLabel('手机号')
  await expect(phone).toBeFocused()
  await press(page, 'ArrowDown', 'Escape')
  await expect(phone).toBeFocused()
  await expect(button(page, demoMobileNo('lab'))).toBeHidden()
  await press(page, 'ArrowDown', 'Tab', 'Tab', 'Enter')
  await expect(phone).toBeFocused()
  await expect(phone).toHaveValue(demoMobileNo('lab'))
  await press(page, 'Tab')
  await expect(page.getByLabel('密码', { exact: true })).toBeFocused()
})

test('the order guide keeps the focus where it is being filled in', async ({ page, server }) => {
  await server.reset(NOW)
  const orders = await server.records<{ state: string; constructionSite: string }>('orders')
  const ordered = orders.filter(({ state }) => state === 'pts_signing').slice(0, 1)
  await server.replace('orders', ordered)
  await server.replace('sequences', [])
  await signInByKeys(page, 'sale')
  await open(page.getByRole('button', { name: ordered[0]?.constructionSite }))
  await open(button(page, '审核'))
  await open(page.getByRole('button', { name: /^审核开盘日期/ }))
  await press(page, 'ArrowRight', 'Enter')
  await expect(page.getByRole('button', { name: /^审核开盘日期/ })).toBeFocused()
  await press(page, 'Escape')
  await expect(page.getByRole('dialog', { name: '放弃审核?' })).toBeVisible()
})

test('keys scroll what has just opened, set a priority, and find one time of many', async ({ page, signIn }) => {
  await page.setViewportSize({ width: 1440, height: 600 })
  await signIn('scheduler')
  await open(button(page, '生产计划'))
  const first = page.getByRole('button', { name: '待计划' }).first()
  await expect(first).toBeInViewport()
  await press(page, 'PageDown')
  await expect(first).not.toBeInViewport()
  await open(first)
  await open(button(page, '计划开盘'))
  const fourth = page.getByRole('radio').nth(3)
  await moveTo(fourth)
  await press(page, ' ')
  await expect(page.getByRole('radio', { checked: true })).toHaveCount(4)
  await open(page.getByRole('button', { name: /^泵车计划到场时间/ }), 'Shift+Tab')
  await expect(page.getByRole('textbox', { name: '搜索' })).toBeFocused()
  await page.keyboard.type('18')
  await press(page, 'Enter')
  await expect(page.getByRole('button', { name: '泵车计划到场时间 18:00' })).toBeFocused()
})

async function signInByKeys(page: Page, role: DemoRole): Promise<void> {
  await page.clock.setFixedTime(NOW)
  await page.goto('/')
  await open(button(page, '同意'))
  await expect(page.getByLabel('手机号')).toBeFocused()
  await page.keyboard.type(demoMobileNo(role))
  await press(page, 'Enter')
  await page.keyboard.type(DEMO_PASSWORD)
  await press(page, 'Enter')
}

/** Presses keys one at a time, each once the page heeds it. */
async function press(page: Page, ...keys: string[]): Promise<void> {
  for (const key of keys) {
    await expect(page.locator('.holds-taps, .just-changed')).toHaveCount(0)
    await page.keyboard.press(key)
  }
}

async function moveTo(target: Locator, key = 'Tab'): Promise<void> {
  await target.waitFor()
  const isThere = () => target.evaluate((element) => element === document.activeElement)
  for (let times = 0; times < 40 && !(await isThere()); times += 1) await press(target.page(), key)
  await expect(target).toBeFocused()
}

async function open(target: Locator, key?: string): Promise<void> {
  await moveTo(target, key)
  await press(target.page(), 'Enter')
}
