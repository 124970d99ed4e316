import type { Page } from '@playwright/test'
import { button } from './fields'
import { expect, simulateReconnect, test, type Server } from './fixtures'

const NOW = '2020-05-20T14:30:00+08:00'
const SAVE = 'SvcKROSavePrdTaskPrp'

const card = (page: Page, site: string) => page.getByRole('button').filter({ hasText: site })
const design = (page: Page, material: string) => page.getByLabel(`${material}设计用量`)
const confirm = (page: Page) => page.getByRole('dialog').getByRole('button', { name: '确认' }).click()

type Row = [kind: string, design: number, production: number, water?: number, stone?: number]

const recipe = (taskProportionSid: string, mixerName: string, type: string, state: string, rows: Row[]) => ({
  taskProportionSid,
  taskID: 'slab',
  mixerID: mixerName,
  mixerName,
  type,
  state,
  data: rows.map(([kind, design, production, containWater = 0, containStone = 0], index) => ({
    // The IDs are unique only within a mix design, and descend, so that they differ from the positions of the rows.
    sid: String(rows.length - index),
    material: kind,
    containWater,
    containStone,
    sysMaterial: { type: `smt_${kind}`, typeName: kind, name: kind },
    useQuantityTheory: design,
    useQuantityDesign: design,
    useQuantityProduction: production,
    useQuantityAdjustment: 0,
  })),
})
/** In the first row, "concrete" is the server's code for cement. */
const concrete: Row[] = [
  ['concrete', 300, 300],
  ['flyash', 100, 100],
  ['additive', 8, 8],
  ['sand', 800, 924, 5, 10],
  ['stone', 1000, 930, 1],
  ['water', 170, 116],
]
const mortar: Row[] = [['lime', 450, 450]]

/** Creates two orders: one waits for its mix design, the other has mix designs for two mixing lines. */
async function prepareLaboratory(
  page: Page,
  server: Server,
  states: [concrete: string, mortar: string],
): Promise<void> {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  const order = {
    projectName: '湖滨花园',
    strengthNo: 'C30',
    scheduledCa: 60,
    arrangeTime: '2020-05-22T08:00:00+08:00',
  }
  const prdTaskProportion = [{ type: 'ptp_concrete_production', state: states[0] }]
  await server.replace('orders', [
    { ...order, taskID: 'wall', taskNo: 'A1', constructionSite: '剪力墙', state: 'pts_proportioning' },
    { ...order, taskID: 'slab', taskNo: 'A2', constructionSite: '楼板', state: 'pts_progressing', prdTaskProportion },
  ])
  await server.replace('recipes', [
    recipe('c1', '1号楼', 'ptp_concrete_production', states[0], concrete),
    recipe('m1', '1号楼', 'ptp_mortar_production', states[1], mortar),
    recipe('c2', '2号楼', 'ptp_concrete_production', 'ptps_disabled', concrete),
    recipe('m2', '2号楼', 'ptp_mortar_production', 'ptps_disabled', []),
  ])
}

async function editDesign(page: Page): Promise<void> {
  await button(page, '配比安排').click()
  await card(page, '楼板').click()
  await button(page, '修改1号楼生产配方').click()
}

test("a mix design can be disabled, changed within the plant's limits and enabled again", async ({
  page,
  server,
  signIn,
}) => {
  await prepareLaboratory(page, server, ['ptps_enabled', 'ptps_enabled'])
  await signIn('lab')
  await button(page, '配比安排').click()
  await expect(page.getByText('总计2单')).toBeVisible()
  const getRequests = async (service: string) => (await server.requests()).filter(({ path }) => path.includes(service))

  await expect(card(page, '剪力墙')).toContainText('待配比')
  await card(page, '剪力墙').click()
  await expect(page.getByText('暂没有配比信息！')).toBeVisible()
  expect(await getRequests('SvcKROQueryPrdTaskPrpDetail')).toEqual([])
  await button(page, '返回').click()

  // The order is shown even if its mix designs fail to load.
  await server.fail({ path: '/vantix/webapi/service/pqe/SvcKROQueryPrdTaskPrpDetail', message: '维护中', times: 1 })
  await card(page, '楼板').click()
  await expect(page.getByText('签收方量')).toBeVisible()
  await button(page, '重试').click()
  await expect(button(page, '停用1号楼生产配方')).toBeVisible()
  await button(page, '返回').click()

  // The plant's own limits load once the connection is back.
  await server.change('codes', 's_concrete_error_value', { content: '0.03' })
  await server.fail({ path: '/vantix/webapi/service/pqe/SvcGetContentSysCode', lost: true })
  await expect(card(page, '楼板')).toContainText('已启用')
  await card(page, '楼板').click()
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await server.clearFaultsAfterUse()
  await simulateReconnect(page)
  await button(page, '修改1号楼生产配方').click()
  await expect(page.getByText('如需修改生产配方，请先停用此配方')).toBeVisible()
  await expect(design(page, 'concrete').first()).toBeDisabled()
  await expect(page.getByText('如需修改生产配方，请先停用此配方')).toBeHidden()

  // The sand has become wetter meanwhile, which is a reason to disable the mix design, not an obstacle.
  const wetSand = concrete.map((row): Row => (row[0] === 'sand' ? ['sand', 800, 924, 6, 10] : row))
  const { data: wetData } = recipe('c1', '1号楼', 'ptp_concrete_production', 'ptps_enabled', wetSand)
  await server.changeOne('recipes', { taskProportionSid: 'c1' }, { data: wetData })
  await button(page, '停用1号楼生产配方').click()
  await expect(page.getByText('是否要停用1号楼配比')).toBeVisible()
  await confirm(page)
  await expect(page.getByText('1号楼配比已停用')).toBeVisible()
  await expect(page.getByText('1号楼配比已停用')).toBeHidden()

  await button(page, '修改1号楼生产配方').click()
  await design(page, 'concrete').fill('500')
  await button(page, '保存1号楼生产配方').click()
  await expect(page.getByText('混凝土配比误差超过3%，请重新调整')).toBeVisible()
  await expect(design(page, 'additive')).toHaveValue('12')
  expect(await getRequests(SAVE)).toEqual([])

  await design(page, 'concrete').fill('310')
  await design(page, 'flyash').fill('?')
  await button(page, '保存1号楼生产配方').click()
  await expect(page.getByText('“?”不是数字，请重新输入')).toBeVisible()
  await button(page, '保存1号楼生产配方').click()
  await expect(page.getByText('确认保存1号楼配比信息')).toBeVisible()
  await confirm(page)
  await expect(button(page, '启用1号楼生产配方')).toBeVisible()
  const [sent] = await getRequests(SAVE)
  const quantities = (sent?.body?.prpDetail as { useQuantityProduction: number }[]).map(
    ({ useQuantityProduction }) => useQuantityProduction,
  )
  expect(quantities).toEqual([310, 100, 8.2, 924, 930, 116])

  await button(page, '返回').click()
  await expect(card(page, '楼板')).toContainText('停用中')

  // The second line mixes no mortar.
  await card(page, '楼板').click()
  await button(page, '2号楼').click()
  await button(page, '修改2号楼生产配方').click()
  await design(page, 'concrete').fill('301')
  // Another user has changed the same quantity and enabled the mix design. The page shows their value beside the user's
  // input.
  const [cement, ...others] = recipe('c2', '2号楼', 'ptp_concrete_production', 'ptps_disabled', concrete).data
  const data = [{ ...cement, useQuantityDesign: 302, containWater: 1.5 }, ...others]
  await server.changeOne('recipes', { taskProportionSid: 'c2' }, { data, state: 'ptps_enabled' })
  await button(page, '保存2号楼生产配方').click()
  await confirm(page)
  await expect(page.getByText(/（原/)).toHaveText(['已启用（原未启用）', '302（原300）', '1.5（原–）'])
  await button(page, '停用2号楼生产配方').click()
  await confirm(page)
  await expect(page.getByText('2号楼配比已停用')).toBeVisible()
  await expect(design(page, 'concrete')).toHaveValue('301')
  await button(page, '保存2号楼生产配方').click()
  await confirm(page)
  await expect(button(page, '启用2号楼生产配方')).toBeVisible()
  expect((await getRequests(SAVE)).map(({ body }) => body?.taskProportionSid)).toEqual(['c1', 'm1', 'c2'])
  await expect(page.getByText('修改2号楼配比成功')).toBeHidden()
  // The user goes back before the app has checked the mix design. They may already be looking at another order.
  await server.fail({ path: '/vantix/webapi/service/pqe/SvcKROQueryPrdTaskPrpDetail', blocked: true })
  await button(page, '启用2号楼生产配方').click()
  await confirm(page)
  await server.waitForFaults()
  await button(page, '返回').click()
  await expect(card(page, '楼板')).toBeVisible()
  await server.clearFaults()
  await expect(page.getByText('订单A2的2号楼配比已启用')).toBeVisible()
  const stateChanges = await getRequests('SvcModifyPrdTaskPrpState')
  expect(stateChanges.map(({ body }) => body?.sid)).toEqual(['c1', 'm1', 'c2', 'm2', 'c2', 'm2'])
})

test('entering or leaving an unchanged quantity recalculates the production for the current moisture, and keeps the decimals', async ({
  page,
  server,
  signIn,
}) => {
  await prepareLaboratory(page, server, ['ptps_disabled', 'ptps_disabled'])
  // The sand has become wetter since its production quantity was calculated.
  const { data } = recipe('c1', '1号楼', 'ptp_concrete_production', 'ptps_disabled', [
    ...concrete.slice(0, 2),
    ['additive', 0.904, 0.904],
    ['sand', 800, 924, 10, 10],
    ...concrete.slice(4),
  ])
  await server.changeOne('recipes', { taskProportionSid: 'c1' }, { data })
  await signIn('lab')
  await editDesign(page)
  const production = (material: string) =>
    page
      .getByRole('row')
      .filter({ has: design(page, material) })
      .getByRole('cell')
      .nth(4)
  await expect(production('water')).toHaveText('116')
  await design(page, 'sand').click()
  await page.keyboard.press('ControlOrMeta+a')
  await page.keyboard.type('800')
  await design(page, 'additive').click()
  await design(page, 'concrete').click()
  await expect(production('sand')).toHaveText('968')
  await expect(production('water')).toHaveText('72')
  await button(page, '保存1号楼生产配方').click()
  await confirm(page)
  await expect(button(page, '修改1号楼生产配方')).toBeVisible()
  const [saved] = (await server.requests()).filter(({ path }) => path.includes(SAVE))
  expect(saved?.body?.prpDetail).toMatchObject([
    {},
    {},
    { useQuantityDesign: 0.904 },
    { useQuantityProduction: 968 },
    {},
    { useQuantityProduction: 72 },
  ])
})

test("a mix design that the server refuses is not shown as saved, and keeps the user's input", async ({
  page,
  server,
  signIn,
}) => {
  // The concrete's mix design is disabled and can be changed; that of the mortar is in use and cannot.
  await prepareLaboratory(page, server, ['ptps_disabled', 'ptps_enabled'])
  await signIn('lab')
  await editDesign(page)
  await design(page, 'additive').fill('9')
  await design(page, 'concrete').fill('310')
  await design(page, 'lime').fill('455')

  // Another user has changed the fly ash meanwhile, and the app must show that before it saves.
  const changedConcrete: Row[] = concrete.map((row) => (row[0] === 'flyash' ? ['flyash', 103, 103] : row))
  await server.replace('recipes', [
    recipe('c1', '1号楼', 'ptp_concrete_production', 'ptps_disabled', changedConcrete),
    recipe('m1', '1号楼', 'ptp_mortar_production', 'ptps_enabled', mortar),
    recipe('c2', '2号楼', 'ptp_concrete_production', 'ptps_disabled', concrete),
  ])
  await button(page, '保存1号楼生产配方').click()
  await confirm(page)
  await expect(page.getByText('配比已变更，请核对后再提交')).toBeVisible()
  await expect(design(page, 'flyash')).toHaveValue('103')
  await expect(design(page, 'concrete')).toHaveValue('310')
  expect((await server.requests()).filter(({ path }) => path.includes(SAVE))).toEqual([])
  await button(page, '保存1号楼生产配方').click()
  await confirm(page)
  await expect(page.getByText('配比已启用，不能修改')).toBeVisible()
  // The additive is recalculated from the binders only once, although the concrete has been saved meanwhile.
  await expect(design(page, 'additive')).toHaveValue('9.29')
  await expect(design(page, 'lime')).toHaveValue('455')
  await expect(button(page, '保存1号楼生产配方')).toBeEnabled()

  // Selecting another mixing line discards unsaved changes, if the user agrees. The concrete has already been saved.
  await button(page, '1号楼').click()
  await button(page, '2号楼').click()
  await button(page, '继续填写').click()
  await expect(design(page, 'lime')).toHaveValue('455')
  await button(page, '2号楼').click()
  await button(page, '放弃').click()
  await expect(design(page, 'concrete')).toHaveValue('300')
  await button(page, '1号楼').click()
  await expect(design(page, 'concrete')).toHaveValue('310')
  await expect(design(page, 'lime')).toHaveValue('450')

  // Another user deletes the mortar's mix design during the request, so only that of the concrete is enabled.
  await server.fail({ path: '/vantix/webapi/service/pqe/SvcModifyPrdTaskPrpState', blocked: true })
  await button(page, '启用1号楼生产配方').click()
  await confirm(page)
  await server.waitForFaults()
  await server.replace('recipes', [recipe('c1', '1号楼', 'ptp_concrete_production', 'ptps_disabled', concrete)])
  await server.clearFaultsAfterUse()
  await expect(page.getByText('配比不存在')).toBeVisible()
  await expect(page.getByText('混凝土配比已启用')).toBeVisible()
  await expect(button(page, '停用1号楼生产配方')).toBeEnabled()
  await button(page, '返回').click()
  await expect(card(page, '楼板')).toContainText('已启用')
})

test('a quantity that the user is typing while the mix design reloads is kept and not sent incomplete', async ({
  page,
  server,
  signIn,
}) => {
  await prepareLaboratory(page, server, ['ptps_disabled', 'ptps_disabled'])
  await signIn('lab')
  await editDesign(page)
  await design(page, 'concrete').fill('310')
  await server.fail({ path: '/vantix/webapi/service/pqe/SvcKROQueryPrdTaskPrpDetail', blocked: true })
  await button(page, '保存1号楼生产配方').click()
  await confirm(page)
  await server.waitForFaults()
  await design(page, 'flyash').clear()
  await design(page, 'flyash').pressSequentially('10')
  await server.clearFaultsAfterUse()
  await expect(page.getByText('配比没有提交，请核对填写内容')).toBeVisible()
  await expect(design(page, 'flyash')).toBeFocused()
  await page.keyboard.type('2')
  await expect(design(page, 'flyash')).toHaveValue('102')
  const getSaveRequests = async () => (await server.requests()).filter(({ path }) => path.includes(SAVE))
  expect(await getSaveRequests()).toEqual([])
  await button(page, '保存1号楼生产配方').click()
  await confirm(page)
  await expect(button(page, '修改1号楼生产配方')).toBeVisible()
  expect((await getSaveRequests())[0]?.body?.prpDetail).toMatchObject([{}, { useQuantityDesign: 102 }, {}, {}, {}, {}])
})

test("a restored mix design keeps the user's draft and shows the changes of other users", async ({
  page,
  server,
  signIn,
}) => {
  await prepareLaboratory(page, server, ['ptps_disabled', 'ptps_disabled'])
  await signIn('lab')
  await editDesign(page)
  await design(page, 'flyash').fill('102')
  await design(page, 'lime').fill('455')
  await design(page, 'lime').blur()

  // Another mixing line and another material now come first.
  const changed = recipe('c1', '1号楼', 'ptp_concrete_production', 'ptps_disabled', [
    ['slag', 20, 20],
    ...concrete.map((row): Row => (row[0] === 'flyash' ? ['flyash', 103, 103] : row)),
  ])
  await server.replace('recipes', [
    recipe('c0', '0号楼', 'ptp_concrete_production', 'ptps_disabled', concrete),
    changed,
    recipe('m1', '1号楼', 'ptp_mortar_production', 'ptps_disabled', mortar),
  ])
  await page.reload()
  await expect(page.getByText('已恢复您未提交的内容')).toBeVisible()
  await expect(button(page, '保存1号楼生产配方')).toBeVisible()
  await expect(design(page, 'slag')).toHaveValue('20')
  await expect(design(page, 'concrete')).toHaveValue('300')
  await expect(design(page, 'flyash')).toHaveValue('102')
  await expect(design(page, 'water')).toHaveValue('170')
  await expect(design(page, 'lime')).toHaveValue('455')
  await expect(page.getByText(/（原/)).toHaveText(['20（原–）', '103（原100）'])
})
