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

test('production can be arranged and a mix design changed with the keyboard alone', async ({
  browser,
  page,
  server,
}) => {
  test.slow()
  await server.setTime(NOW)
  await server.replace('projects', [{ contractID: 'garden', projectName: order.projectName }])
  const parts = ['承台', '1层柱', '2层柱', '3层梁板', '屋面']
  const orders = parts.map((part, index) => ({
    ...order,
    taskID: part,
    taskNo: `D240520-00${index}`,
    constructionSite: part,
    arrangeTime: '2024-05-20T15:20:00+08:00',
  }))
  await server.replace('orders', orders)
  const row = (target: Page) => target.getByRole('button', { name: '3层梁板' })
  const getOrder = async () =>
    (await server.records<{ taskID: string; state: string }>('orders')).find(({ taskID }) => taskID === '3层梁板')

  await signInByKeys(page, 'scheduler')
  await activate(button(page, '生产计划'))
  await activate(row(page))
  await activate(button(page, '安排生产'))

  await activate(page.getByRole('button', { name: '安排开盘日期' }))
  await expect(page.getByRole('dialog', { name: '选择日期' })).toBeVisible()
  // Moves from the arranged day to a day in the next month.
  await press(page, 'ArrowDown', 'ArrowDown', 'ArrowRight', 'Enter')
  await expect(page.getByRole('button', { name: '安排开盘日期 2024-06-04' })).toBeFocused()
  await activate(page.getByRole('button', { name: '安排开盘时间' }))
  // The list starts at the default 06:00, because it has no entry for 15:20.
  await press(page, 'ArrowDown', 'ArrowDown', 'ArrowDown', 'Enter')
  await expect(page.getByRole('button', { name: '安排开盘时间 08:00' })).toBeFocused()
  await activate(page.getByRole('button', { name: '开启楼号' }))
  await press(page, 'ArrowDown', 'ArrowDown', 'ArrowUp', 'Enter', 'Escape')
  await expect(page.getByRole('button', { name: '开启楼号 1号线' })).toBeFocused()
  await focusWithKey(page.getByRole('textbox', { name: '安排供货方量' }), 'Shift+Tab')
  await page.keyboard.type('150')
  await press(page, 'Enter')
  await page.keyboard.type('35')
  await press(page, 'Enter', 'Enter')
  await expect(button(page, '确定')).toBeFocused()
  expect((await getOrder())?.state).toBe('pts_arranging')
  await press(page, 'Enter')
  await expect(button(page, '变更安排')).toBeVisible()
  expect(await getOrder()).toMatchObject({ scheduledCa: 150, scheduledEcph: 35 })
  await activate(button(page, '返回'), 'Shift+Tab')
  await expect(row(page)).toBeFocused()

  const { type, state } = recipe
  await server.change('orders', '3层梁板', { state: 'pts_progressing', prdTaskProportion: [{ type, state }] })
  await server.replace('recipes', [recipe])
  const lab = await (await browser.newContext()).newPage()
  await signInByKeys(lab, 'lab')
  await activate(button(lab, '配比安排'))
  await activate(row(lab))
  await activate(button(lab, '修改1号楼生产配方'))
  const designField = (name: string) => lab.getByRole('textbox', { name: `${name}设计用量` })
  await focusWithKey(designField('concrete'), 'Shift+Tab')
  await lab.keyboard.type('310')
  await press(lab, 'Enter')
  await lab.keyboard.type('95')
  await press(lab, 'Enter')
  await expect(designField('concrete')).toHaveValue('310')
  await expect(designField('flyash')).toHaveValue('95')
  // The quantity of the additive has been recalculated, and is selected.
  await expect(designField('additive')).toBeFocused()
  await lab.keyboard.type('9')
  await press(lab, 'Enter', 'Enter')
  await expect(designField('additive')).toHaveValue('9')
  await press(lab, 'Enter')
  await activate(lab.getByRole('dialog', { name: '确认保存1号楼配比信息' }).getByRole('button', { name: '确认' }))
  await expect(lab.getByText('修改1号楼配比成功')).toBeVisible()
  // The message doesn't keep the keyboard from the page.
  await activate(button(lab, '返回'), 'Shift+Tab')
  await expect(row(lab)).toBeFocused()
})

test('on the login page, Tab moves from the number to the password, and the down arrow opens earlier numbers', async ({
  page,
}) => {
  const numbers = [demoMobileNo('driver'), demoMobileNo('lab')]
  await page.addInitScript((number) => {
    localStorage.setItem('phoneNumberHistory', JSON.stringify({ visible: false, number }))
  }, numbers)
  await page.goto('/')
  await activate(button(page, '同意'))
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

test('in the order guide, the field that the user fills in keeps the focus, and Tab leads to the next one', async ({
  page,
  server,
}) => {
  await server.reset(NOW)
  const orders = await server.records<{ state: string; constructionSite: string }>('orders')
  const unapprovedOrders = orders.filter(({ state }) => state === 'pts_signing').slice(0, 1)
  await server.replace('orders', unapprovedOrders)
  await server.replace('sequences', [])
  await signInByKeys(page, 'sale')
  await activate(page.getByRole('button', { name: unapprovedOrders[0]?.constructionSite }))
  await activate(button(page, '审核'))
  await activate(page.getByRole('button', { name: /^审核开盘日期/ }))
  await press(page, 'ArrowRight', 'Enter')
  await expect(page.getByRole('button', { name: /^审核开盘日期/ })).toBeFocused()
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '放弃审核?' })).toBeVisible()
  await press(page, 'Escape')
  await activate(button(page, '下一步'))
  await focusWithKey(page.getByRole('textbox', { name: '施工部位' }))
  // The button that opens the list of earlier parts is not in the tab order.
  await press(page, 'Tab')
  await expect(page.getByRole('textbox', { name: '审核供货方量' })).toBeFocused()
})

test('the keyboard can scroll a new page, set a priority and search a list of times', async ({ page, signIn }) => {
  await page.setViewportSize({ width: 1440, height: 600 })
  await signIn('scheduler')
  await activate(button(page, '生产计划'))
  const first = page.getByRole('button', { name: '待计划' }).first()
  await expect(first).toBeInViewport()
  await press(page, 'PageDown')
  await expect(first).not.toBeInViewport()
  await activate(first)
  await activate(button(page, '计划开盘'))
  const fourth = page.getByRole('radio').nth(3)
  await focusWithKey(fourth)
  await press(page, ' ')
  // The priority is a row of stars, and all stars up to the selected one are checked.
  await expect(page.getByRole('radio', { checked: true })).toHaveCount(4)
  await activate(page.getByRole('button', { name: /^泵车计划到场时间/ }), 'Shift+Tab')
  await expect(page.getByRole('textbox', { name: '搜索' })).toBeFocused()
  await page.keyboard.type('18')
  await press(page, 'Enter')
  await expect(page.getByRole('button', { name: '泵车计划到场时间 18:00' })).toBeFocused()
})

async function signInByKeys(page: Page, role: DemoRole): Promise<void> {
  await page.clock.setFixedTime(NOW)
  await page.goto('/')
  await activate(button(page, '同意'))
  await expect(page.getByLabel('手机号')).toBeFocused()
  await page.keyboard.type(demoMobileNo(role))
  await press(page, 'Enter')
  await page.keyboard.type(DEMO_PASSWORD)
  await press(page, 'Enter')
}

/** Presses keys one after another, each as soon as the page accepts input again. */
async function press(page: Page, ...keys: string[]): Promise<void> {
  for (const key of keys) {
    await expect(page.locator('.blocks-taps')).toHaveCount(0)
    await page.keyboard.press(key)
  }
}

/** Presses a key until the element has the focus. */
async function focusWithKey(target: Locator, key = 'Tab'): Promise<void> {
  await target.waitFor()
  const isFocused = () => target.evaluate((element) => element === document.activeElement)
  for (let times = 0; times < 40 && !(await isFocused()); times += 1) await press(target.page(), key)
  await expect(target).toBeFocused()
}

/** Moves the focus to an element and presses Enter. */
async function activate(target: Locator, key?: string): Promise<void> {
  await focusWithKey(target, key)
  await press(target.page(), 'Enter')
}
