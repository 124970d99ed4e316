import type { Page } from '@playwright/test'
import { button } from './fields'
import { expect, test, type Server } from './fixtures'

const NOW = '2024-05-20T14:30:00+08:00'
const SERVICE = '/vantix/webapi/service/pqe/'

const card = (page: Page, number: string) => page.getByRole('button').filter({ hasText: number })
const confirm = (page: Page) => page.getByRole('dialog').getByRole('button', { name: '确认' }).click()
const getTop = async (page: Page, number: string) => (await card(page, number).boundingBox())?.y ?? 0
const getRequestBodies = async (server: Server, service: string) =>
  (await server.requests()).flatMap(({ path, body }) => (path === `${SERVICE}${service}/` && body ? [body] : []))

const createRecords = (length: number, createRecord: (number: string, time: number) => object) =>
  Array.from({ length }, (_, index) =>
    createRecord(String(index + 1).padStart(2, '0'), Date.parse(NOW) - index * 3_600_000),
  )

test('an auditor approves, returns and rejects a purchase request, and the list keeps its scroll position', async ({
  page,
  server,
  signIn,
}) => {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  await server.replace(
    'purchaseDemands',
    createRecords(25, (number, time) => ({
      sid: number,
      requestNo: `CG${number}`,
      requestTime: time,
      updateTime: Date.parse(NOW),
      remark: '',
      applicationUserName: '沈建军',
      departmentName: '机修班',
      state: 'wmps_in_the_application',
      materialList: [{ sid: '1', materialCode: 'FL01', materialName: '搅拌机衬板', calUnitName: '块', quantity: 24 }],
    })),
  )
  await signIn('purchase')
  await button(page, '采购审核').click()
  await expect(page.getByText('总计25单')).toBeVisible()
  for (const number of ['CG10', 'CG20', 'CG25', 'CG15']) await card(page, number).scrollIntoViewIfNeeded()
  const position = await getTop(page, 'CG15')
  const getListRequests = () => getRequestBodies(server, 'WhsQueryPurchaseDemandList')
  expect((await getListRequests())[0]).toMatchObject({
    requestNo: '',
    pageNum: 0,
    pageSize: 10,
    stateList: ['wmps_in_the_application', 'wmps_pass', 'wmps_not_pass'],
  })

  for (const [decision, message, state] of [
    ['审核通过', '采购单审核通过', '审核通过'],
    ['退回申请', '采购单退回申请通过', '申请中'],
    ['审核不通过', '采购单审核不通过', '审核不通过'],
  ] as const) {
    await card(page, 'CG15').click()
    await expect(page.getByRole('cell', { name: '搅拌机衬板' })).toBeVisible()
    await button(page, decision).click()
    await expect(page.getByText(message, { exact: true })).toBeVisible()
    await expect(card(page, 'CG15')).toContainText(state)
    await expect(card(page, 'CG15')).toContainText('申请时间: 2024-05-20 00:30')
    expect(await getTop(page, 'CG15')).toBeCloseTo(position, 0)
    await expect(page.getByText(message, { exact: true })).toBeHidden()
  }
  expect((await getRequestBodies(server, 'WhsPurchaseDemandStateModify')).map(({ state }) => state)).toEqual([
    'pass',
    'rollback',
    'notPass',
  ])
  await card(page, 'CG15').click()
  await expect(page.getByRole('cell', { name: '审核不通过' })).toBeVisible()
  await expect(page.getByText('杨志强')).toBeVisible()
  await expect(page.getByRole('button', { name: /审核|退回/ })).toHaveCount(0)
  await button(page, '返回').click()

  // If the request has changed since the auditor opened it, the app shows the change instead of approving it.
  await card(page, 'CG14').click()
  // Until the buttons appear, the page shows the data from the list.
  await expect(button(page, '审核通过')).toBeVisible()
  await expect(page.getByRole('cell', { name: '24' })).toBeVisible()
  const material = { sid: '1', materialCode: 'FL01', materialName: '搅拌机衬板', calUnitName: '块', quantity: 240 }
  await server.change('purchaseDemands', '14', { materialList: [material] })
  await button(page, '审核通过').click()
  await expect(page.getByText('已变更，请核对后再提交')).toBeVisible()
  await expect(page.getByText('240块（原24块）')).toBeVisible()
  expect(await getRequestBodies(server, 'WhsPurchaseDemandStateModify')).toHaveLength(3)
  await button(page, '返回').click()

  await button(page, '状态选择').click()
  await button(page, '审核不通过').click()
  await server.fail({ path: `${SERVICE}WhsQueryPurchaseDemandList`, blocked: true })
  await button(page, '确定').click()
  await expect(page.locator('.kro-outdated')).toContainText('总计25单')
  await server.clearFaultsAfterUse()
  await expect(page.getByText('总计1单')).toBeVisible()
  await button(page, '时间选择').click()
  await button(page, '昨天').click()
  await button(page, '确定').click()
  await expect(page.getByText('暂没有待审核采购单信息！')).toBeVisible()
  const midnight = Date.parse('2024-05-20T00:00:00+08:00') / 1000
  const search = { stateList: ['wmps_not_pass'], startDate: midnight - 86_400, endDate: midnight }
  expect((await getListRequests()).at(-1)).toMatchObject(search)

  // Each list keeps its own search.
  await button(page, '返回').click()
  await button(page, '领用审核').click()
  await expect(page.getByText(/^总计\d+单$/)).toBeVisible()
  const [receipts] = await getRequestBodies(server, 'WhsQueryMaterialUseList')
  expect(receipts?.stateList).toEqual(['wuabs_stay_audit', 'wuabs_stay_grant', 'wuabs_audit_failed'])
  expect(receipts).not.toHaveProperty('startDate')
  await button(page, '返回').click()
  const before = (await getListRequests()).length
  await button(page, '采购审核').click()
  await expect(page.getByText('暂没有待审核采购单信息！')).toBeVisible()
  expect((await getListRequests()).slice(before)).toMatchObject([search])

  await expect(page.getByText('筛选: 审核不通过, 昨天')).toBeVisible()
  await button(page, '清除筛选').click()
  await expect(page.getByText('总计25单')).toBeVisible()
  await expect(button(page, '状态选择')).toHaveText('状态选择')
})

/** Creates three receipts for returned material and opens their list. */
async function openReturns(page: Page, server: Server): Promise<void> {
  await server.replace(
    'backReceipts',
    createRecords(3, (number, time) => ({
      sid: number,
      backNum: `LT${number}`,
      useNum: `LY${number}`,
      backTime: number === '03' ? null : time,
      backPeopleName: '钱文博',
      departmentName: '试验室',
      state: 'wuabs_stay_audit',
      remark: '',
      materialList: [{ materialCode: 'FL0103-2024', materialName: '搅拌机衬板', materialSpecification: 'JS3000-2024' }],
    })),
  )
  await button(page, '领退审核').click()
  await expect(page.getByText('总计3单')).toBeVisible()
}

/** Returns the decisions about returned material. Despite its name, the service is also responsible for these. */
const getDecisions = (server: Server) => getRequestBodies(server, 'WhsModifyMaterialUseState')

test('rejecting returned material requires a comment, approving it does not', async ({ page, server, signIn }) => {
  await signIn('material')
  await openReturns(page, server)
  await page.setViewportSize({ width: 320, height: 568 })
  await card(page, 'LT01').click()
  // The table is wider than the screen, but the quantity stays in view.
  await expect(page.getByRole('columnheader', { name: '数量' })).toBeInViewport({ ratio: 0.9 })
  await button(page, '审核不通过').click()
  await expect(page.getByText('审核不通过意见不能为空')).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden()
  await button(page, '审核通过').click()
  await expect(page.getByText('确定审核通过？')).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: '取消' }).click()
  expect(await getDecisions(server)).toEqual([])

  await button(page, '审核通过').click()
  await confirm(page)
  const success = page.getByText('领退单审核通过')
  await expect(success).toBeVisible()
  await expect(card(page, 'LT01')).toContainText('待退回')

  // A tap beside the message closes it and opens the next application.
  await card(page, 'LT02').click({ force: true, position: { x: 5, y: 5 } })
  await expect(success).toBeHidden({ timeout: 1000 })
  await page.getByPlaceholder('请填写审核意见').fill('数量不符')
  await button(page, '审核不通过').click()
  await confirm(page)
  await expect(page.getByText('领退单审核不通过')).toBeVisible()
  await expect(card(page, 'LT02')).toContainText('审核未通过')
  await card(page, 'LT02').click()
  await expect(page.getByText('数量不符')).toBeVisible()
  await expect(page.getByPlaceholder('请填写审核意见')).toBeHidden()
  await page.goBack()
  await expect(card(page, 'LT01')).toBeVisible()
  await page.goForward()
  await expect(page.getByText('数量不符')).toBeVisible()
  await button(page, '返回').click()

  await card(page, 'LT01').click()
  await button(page, '退回申请').click()
  await expect(page.getByText('确定退回申请？')).toBeVisible()
  await confirm(page)
  await expect(card(page, 'LT01')).toContainText('待审核')
  // The service's codes are 9 for 审核通过, 10 for 审核不通过 and 12 for 退回申请, which reopens the audit.
  expect(await getDecisions(server)).toMatchObject([
    { sid: '01', state: 9, auditRemark: '' },
    { sid: '02', state: 10, auditRemark: '数量不符' },
    { sid: '01', state: 12, auditRemark: '' },
  ])
})

test('after a failed audit, the page keeps the comment and shows the current state of the receipt', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('material')
  await openReturns(page, server)
  await card(page, 'LT01').click()
  await page.getByPlaceholder('请填写审核意见').fill('数量不符')

  await server.fail({ path: `${SERVICE}WhsModifyMaterialUseState`, lost: true })
  await button(page, '审核不通过').click()
  await confirm(page)
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await server.clearFaultsAfterUse()
  await expect(page.getByPlaceholder('请填写审核意见')).toHaveValue('数量不符')
  await expect(button(page, '审核不通过')).toBeEnabled()

  // Another user has approved the receipt meanwhile.
  await server.change('backReceipts', '01', { state: 'wuabs_stay_back', auditUserName: '陆建明' })
  await button(page, '审核不通过').click()
  await confirm(page)
  await expect(page.getByText('状态已变更，请查看最新状态')).toBeVisible()
  await expect(card(page, 'LT01')).toContainText('待退回')

  // The audit succeeds although the gateway times out, and also if the user goes back before the response arrives.
  await card(page, 'LT02').click()
  await server.fail({ path: `${SERVICE}WhsModifyMaterialUseState`, processed: true, status: 504, times: 1 })
  await button(page, '审核通过').click()
  await confirm(page)
  await expect(card(page, 'LT02')).toContainText('待退回')

  await card(page, 'LT03').click()
  await server.fail({ path: `${SERVICE}WhsModifyMaterialUseState`, blocked: true })
  await button(page, '审核通过').click()
  await confirm(page)
  await server.waitForFaults()
  await button(page, '返回').click()
  await expect(card(page, 'LT03')).toContainText('待审核')
  await server.clearFaultsAfterUse()
  await expect(card(page, 'LT03')).toContainText('待退回')
  await expect(page).toHaveURL(/#\/materialbackeceiptslist$/)
})
