import type { Page } from '@playwright/test'
import { demoMobileNo, type DemoRole } from '../devserver/accounts'
import { button, field } from './fields'
import { countStoredPictures, expect, openApp, type Server, test } from './fixtures'

const NOW = '2024-05-20T10:00:00+08:00'
const after = (minutes: number) => new Date(Date.parse(NOW) + minutes * 60_000)

const row = (page: Page, text: string) => page.getByRole('button').filter({ hasText: text })
const openPage = (page: Page, name: string) => page.getByRole('navigation').getByRole('button', { name }).click()

/** Creates three completed waybills, and one whose ten cubic metres are being unloaded at the customer's site. */
async function prepareSite(page: Page, server: Server): Promise<Record<'driver' | 'customer', string>> {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  const users = await server.records<{ id: string; name: string; mobileNo: string }>('users')
  const findUser = (role: DemoRole) => users.find(({ mobileNo }) => mobileNo === demoMobileNo(role))
  const [driver, customer] = [findUser('driver'), findUser('customer')]
  const contact = { contactID: customer?.id, name: customer?.name, mobileNo: customer?.mobileNo }
  const project = { contractID: 'garden', projectName: '湖滨花园二期', projectShortName: '湖滨花园' }
  await server.replace('projects', [{ ...project, constructionManager: [contact] }])
  const order = { ...project, taskID: 'slab', taskNo: 'D001', strengthNo: 'C30', state: 'pts_suspending' }
  await server.replace('orders', [order])
  await server.replace('messages', [])
  const waybill = {
    ...project,
    taskID: 'slab',
    driverID: driver?.id,
    carNo: '08',
    constructionSite: '3#楼板',
    createTime: NOW,
    backTime: NOW,
    totalVolume: 10,
    signVolume: 8,
    state: 'ptds_completed',
  }
  await server.replace('waybills', [
    ...[1, 2, 3].map((number) => ({ ...waybill, taskDetailID: `done ${number}`, taskDetailNo: `DONE${number}` })),
    { ...waybill, taskDetailID: 'load', taskDetailNo: 'LOAD1', signVolume: 0, returnOp: '', state: 'ptds_unloading' },
  ])
  return { driver: driver?.id ?? '', customer: customer?.id ?? '' }
}

async function openWaybill(page: Page): Promise<void> {
  await openPage(page, '货单')
  await row(page, 'LOAD1').click()
}

async function getRequestBodies(server: Server, path: string): Promise<Record<string, unknown>[]> {
  const requests = await server.requests()
  return requests
    .filter((request) => request.method !== 'GET' && request.path.startsWith(path))
    .map(({ body = {} }) => body)
}
const getReports = (server: Server) => getRequestBodies(server, '/api/v1/prd-task-msg')

async function addPhoto(page: Page): Promise<void> {
  const buffer = await page.screenshot()
  await page.locator('input[type=file]').setInputFiles({ name: 'tyre.png', mimeType: 'image/png', buffer })
  await expect(button(page, '查看图片')).toBeVisible()
}

test('a driver can report two breakdowns in twenty minutes, but not a third, even after a restart', async ({
  page,
  server,
  signIn,
}) => {
  await prepareSite(page, server)
  await signIn('driver')
  await openWaybill(page)
  await button(page, '异常反馈').click()
  await addPhoto(page)
  await server.fail({ path: '/bills/api/v1/prd-task-msg', method: 'POST', delay: 300 })
  await button(page, '发送').dblclick()
  await expect(page.getByText('消息发送成功')).toBeVisible()
  await expect(page).toHaveURL(/#\/waybillinfo$/)
  const [first, ...more] = await getReports(server)
  expect(more).toHaveLength(0)
  // The text says 请求 twice, because the selected option 请求转料 contains it, too.
  expect(first).toMatchObject({
    type: 'report_apply_prd_task_detail_transfermaterial',
    subtaskID: 'load',
    body: '轮胎炸了。请求请求转料。预计处理时间: 半小时内。',
    attachments: [{ type: 'image' }],
  })
  expect(JSON.parse(String(first?.params))).toMatchObject({ responsibleParty: '供应方' })

  await button(page, '异常反馈').click()
  await button(page, '发送').click()
  await expect(page.getByText('与上一条回报内容重复')).toBeVisible()
  await button(page, '交通事故').click()
  await button(page, '发送').click()
  await expect(page).toHaveURL(/#\/waybillinfo$/)

  await page.clock.setFixedTime(after(8))
  await page.reload()
  await openWaybill(page)
  await button(page, '异常反馈').click()
  await button(page, '车开不了').click()
  await button(page, '发送').click()
  await expect(page.getByText('20分钟内只能回报2次(还剩12分钟)')).toBeVisible()
  expect(await getReports(server)).toHaveLength(2)
})

test('a driver can report surplus concrete once per load, and the form keeps its input if the report fails', async ({
  page,
  server,
  signIn,
}) => {
  await prepareSite(page, server)
  await signIn('driver')
  await openWaybill(page)
  await button(page, '货单剩退').click()
  await button(page, '提交').click()
  await expect(page.getByText('剩退方量不能为0')).toBeVisible()
  await expect(page.getByText('剩退原因不能为空')).toBeVisible()

  // At the end of the page, the form would move down if it became shorter without its errors.
  await page.locator('.content').evaluate((content) => content.scrollTo(0, content.scrollHeight))
  const increase = field(page, '剩退方量').getByRole('button', { name: '增加' })
  const position = await increase.boundingBox()
  await field(page, '签收方量').getByRole('textbox').fill('12')
  await field(page, '剩退方量').getByRole('textbox').fill('2.5')
  await expect(field(page, '签收方量').getByRole('textbox')).toHaveValue('7.5')
  await expect(page.getByText('剩退方量不能为0')).toBeHidden()
  expect(await increase.boundingBox()).toEqual(position)
  await field(page, '签收方量').getByRole('textbox').fill('')
  await field(page, '签收方量').getByRole('textbox').blur()
  await expect(field(page, '签收方量').getByRole('textbox')).toHaveValue('7.50')
  // A signed volume that the driver has entered stays when the surplus changes.
  await field(page, '签收方量').getByRole('textbox').fill('7')
  await button(page, '质量不合格').click()
  await field(page, '其他原因').getByRole('textbox').fill('，坍落度过大')
  await button(page, '供应方').click()

  // A tap that makes the app correct the number must not also send it, because the user has not seen the new value.
  await field(page, '剩退方量').getByRole('textbox').fill('25')
  await button(page, '提交').click()
  await expect(page.getByText('输入的数值已自动调整，请确认后再提交')).toBeVisible()
  await expect(field(page, '剩退方量').getByRole('textbox')).toHaveValue('10.00')
  expect(await getReports(server)).toHaveLength(0)
  await field(page, '剩退方量').getByRole('textbox').fill('2.5')

  await server.fail({ path: '/bills/api/v1/prd-task-msg', method: 'POST', lost: true })
  await button(page, '提交').click()
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await server.clearFaultsAfterUse()
  await button(page, '提交').click()
  await expect(page.getByText('剩退料回报成功')).toBeVisible()
  expect((await getReports(server)).at(-1)?.body).toBe(
    '该货单签收7方,剩退料2.5方,剩退原因:质量不合格，坍落度过大(供应方为责任方)。',
  )

  await button(page, '货单剩退').click()
  await field(page, '剩退方量').getByRole('button', { name: '增加' }).click()
  await button(page, '送货超时').click()
  const before = (await getReports(server)).length
  // The truck leaves the site while the driver fills in the form. The form stays open, but allows no second report.
  await server.change('waybills', 'load', { state: 'ptds_returning' })
  await button(page, '提交').click()
  await expect(page.getByText('同一货单剩退只允许报告一次')).toBeVisible()
  expect(await getReports(server)).toHaveLength(before)
})

test('a customer can sign for a part of the load, and afterwards for all of it only if the dispatcher agrees', async ({
  page,
  server,
  signIn,
}) => {
  const { customer } = await prepareSite(page, server)
  await signIn('customer')
  await openWaybill(page)
  await button(page, '货单签收').click()
  await field(page, '签收方量').getByRole('button', { name: '减少' }).click()
  await button(page, '提交').click()
  await expect(page.getByText('剩退原因不能为空')).toBeVisible()
  await button(page, '方量多送').click()
  await button(page, '提交').click()
  await expect(page.getByText('确定签收9方？')).toBeVisible()
  // Going back closes the confirmation and leaves the form unchanged.
  await page.goBack()
  await expect(page.getByText('确定签收9方？')).toBeHidden()
  await expect(field(page, '签收方量').getByRole('textbox')).toHaveValue('9.00')
  await button(page, '提交').click()
  await button(page, '确认').click()
  await expect(page.getByText('剩退料回报成功')).toBeVisible()
  const [report] = await getReports(server)
  expect(JSON.parse(String(report?.params))).toMatchObject({ signCubic: 9, surplusCubic: 1, refuseNotes: '方量多送' })

  await button(page, '货单签收').click()
  await button(page, '提交').click()
  await expect(page.getByText('该货单有过异常签收，重新满签请联系调度')).toBeVisible()
  await button(page, '确认').click()

  // The dispatcher has dealt with the returned load, so it can be signed again.
  await server.change('waybills', 'load', { returnOp: '', signVolume: 0 })
  await button(page, '返回').click()
  await button(page, '货单签收').click()
  await expect(page.locator('.content')).toContainText(/签收方量:?\s*0方/)

  // While the confirmation is open, the driver reports returned concrete.
  await button(page, '提交').click()
  await expect(page.getByText(/号车，确定满签10方？/)).toBeVisible()
  await server.change('waybills', 'load', { returnOp: 'partial', signVolume: 7 })
  await button(page, '确认').click()
  await expect(page.getByText('货单已变更，请核对后再提交')).toBeVisible()
  await expect(page.locator('.content')).toContainText(/签收方量:?\s*7方/)
  await button(page, '提交').click()
  await expect(page.getByText('该货单有过异常签收，重新满签请联系调度')).toBeVisible()
  await button(page, '确认').click()
  expect(await getRequestBodies(server, '/api/v1/app/prd-task-detail/return/')).toEqual([])

  await server.change('waybills', 'load', { returnOp: '', signVolume: 0, state: 'ptds_delivering' })
  await button(page, '提交').click()
  await expect(page.locator('.content')).toContainText(/签收方量:?\s*0方/)
  await button(page, '提交').click()
  await expect(page.getByText(/号车还在运送中，确定满签10方？/)).toBeVisible()
  await button(page, '确认').click()
  await expect(page.getByText('货单满签成功')).toBeVisible()
  const [signed] = await getRequestBodies(server, '/api/v1/app/prd-task-detail/return/')
  expect(signed).toMatchObject({ source: 'prso_manual', signVolume: 10, pendingVolume: 0, receiverID: customer })
})

test('a customer reconciles one waybill by its number, then others in a row although a code is damaged', async ({
  page,
  server,
  signIn,
}) => {
  await prepareSite(page, server)
  const code = { quickResponseCodeID: 'code', relationResourceId: 'done 1', relationResourceType: 'prd_task_detail' }
  await server.replace('qrCodes', [code])
  await openApp(page, '/?phone=android&scan=code')
  await signIn('customer')
  await openPage(page, '货单')
  await expect(row(page, 'DONE3')).toContainText('未对账')

  await button(page, '对账').click()
  async function search(number: string) {
    await page.getByRole('button', { name: '手动输入货单号' }).click()
    await page.getByRole('dialog').getByRole('textbox').fill(number)
    await button(page, '确认').click()
  }
  // Closing the prompt cancels the running search.
  await server.fail({ path: '/bills/api/v1/prd-task-detail', blocked: true })
  await search('DONE1')
  await server.waitForFaults()
  await button(page, '取消').click()
  await expect(page.getByRole('dialog').getByRole('textbox')).toBeHidden()
  await search('DONE3')
  await server.clearFaultsAfterUse()
  await expect(page.getByRole('heading', { name: '湖滨花园二期' })).toBeVisible()
  await button(page, '有差异').click()
  await field(page, '签收方量').getByRole('textbox').fill('7')
  await button(page, '确认').click()
  await expect(page.getByText('对账结果已提交')).toBeVisible()
  await expect(row(page, 'DONE3')).toContainText('对账异常')
  await expect(page.getByRole('article')).toHaveCount(4)

  // The form shows the reported difference. The app asks before it is replaced by "no difference".
  await button(page, '对账').click()
  await search('DONE3')
  await expect(field(page, '签收方量').getByRole('textbox')).toHaveValue('7')
  await field(page, '签收方量').getByRole('textbox').fill('')
  await button(page, '确认').click()
  const question = page.getByRole('dialog').filter({ hasText: '已有差异记录，确定改为无差异？' })
  await expect(question).toBeVisible()
  await server.change('waybills', 'done 3', { signVolume: 7.5 })
  await question.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('货单已变更，请核对后再提交')).toBeVisible()
  await expect(page.getByText('7.5方')).toBeVisible()
  await expect(question).toBeHidden()
  await button(page, '确认').click()
  await question.getByRole('button', { name: '取消' }).click()
  await expect(question).toBeHidden()
  await button(page, '取消').click()
  await button(page, '放弃').click()
  await expect(row(page, 'DONE3')).toContainText('对账异常')

  await button(page, '对账').click()
  await page.getByRole('button', { name: '打开相机扫一扫' }).click()
  await expect(page.getByText('DONE1')).toBeVisible()
  await server.fail({ path: '/vantix/webapi/service/pqe/SvcKROCreateTaskDetailCheck', lost: true })
  await button(page, '确认并继续').click()
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await server.clearFaultsAfterUse()
  await page.evaluate(() => window.__phone__ && (window.__phone__.state.scan = null))
  await button(page, '确认并继续').click()
  await expect(page.getByText('无效货单，请重新扫描？')).toBeVisible()
  await button(page, '查看结果').click()
  await expect(page.getByText('共计1单')).toBeVisible()
  await button(page, '继续对账').click()
  await search('DONE2')
  await expect(page.getByText('DONE2')).toBeVisible()
  await button(page, '有差异').click()
  await field(page, '签收方量').getByRole('textbox').fill('6.5')
  await button(page, '确认并结束').click()

  await expect(page.getByText('共计2单')).toBeVisible()
  await expect(page.getByRole('article').filter({ hasText: 'DONE1' })).toContainText('已对账')
  await expect(page.getByRole('article').filter({ hasText: 'DONE2' })).toContainText(
    /对账方量:6.5.*差异原因:无.*有差异/,
  )
  const waybills = await server.records<{ taskDetailID: string; checking?: object }>('waybills')
  const reconciled = waybills.filter(({ checking }) => checking).map(({ taskDetailID }) => taskDetailID)
  expect(reconciled).toEqual(['done 1', 'done 2', 'done 3'])
  await button(page, '返回').click()
  await expect(page).toHaveURL(/#\/waybilllist$/)
})

test('the finance department corrects a reported difference, and continues the round after a restart', async ({
  page,
  server,
  signIn,
}) => {
  await prepareSite(page, server)
  const relationResourceType = 'prd_task_detail'
  await server.replace('qrCodes', [
    { quickResponseCodeID: 'code 1', relationResourceId: 'done 1', relationResourceType },
    { quickResponseCodeID: 'code 2', relationResourceId: 'done 2', relationResourceType },
  ])
  const setNextCode = (code: string) =>
    page.evaluate((scan) => window.__phone__ && (window.__phone__.state.scan = scan), code)
  const volume = field(page, '签收方量').getByRole('textbox')
  const reason = field(page, '差异原因').getByRole('textbox')
  await openApp(page, '/?phone=android&scan=code%201')
  await signIn('finance')
  await button(page, '货单对账').click()
  await button(page, '开始扫描').click()
  await button(page, '有差异').click()
  await reason.fill('少料')
  await button(page, '确认并继续').click()
  const question = page.getByRole('dialog')
  await expect(question).toContainText('已填写差异原因，但签收方量没有差异，确定按无差异提交？')
  await question.getByRole('button', { name: '取消' }).click()
  await volume.fill('7')
  await button(page, '确认并继续').click()

  // The same waybill is scanned again by mistake. Cancelling scans the next one.
  await expect(volume).toHaveValue('7')
  await setNextCode('code 2')
  await button(page, '取消').click()
  await expect(page.getByText('DONE2')).toBeVisible()
  await button(page, '确认并结束').click()
  await expect(page.getByText('共计2单')).toBeVisible()

  await page.reload()
  await button(page, '货单对账').click()
  await button(page, '查看结果').click()
  await expect(page.getByText('共计2单')).toBeVisible()
  await page.getByRole('article').filter({ hasText: 'DONE1' }).getByRole('button', { name: '重新对账' }).click()
  await expect(reason).toHaveValue('少料')
  await button(page, '取消').click()
  await page.getByRole('article').filter({ hasText: 'DONE1' }).getByRole('button', { name: '重新对账' }).click()
  await volume.fill('7.5')
  await button(page, '确认并结束').click()
  await expect(page.getByText('对账方量:7.5')).toBeVisible()
  await button(page, '重新对账').first().click()
  await volume.fill('')
  await button(page, '确认并结束').click()
  await expect(question).toContainText('已有差异记录，确定改为无差异？')
  await question.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('共计2单')).toBeVisible()
  await expect(page.getByText('对账方量')).toBeHidden()
  const checks = await getRequestBodies(server, '/vantix/webapi/service/pqe/SvcKROCreateTaskDetailCheck')
  expect(checks).toMatchObject([
    { type: null, checkState: 'ptdccs_abnormal', actualSignVolume: 7, reason: '少料' },
    { checkState: 'ptdccs_normal' },
    { checkState: 'ptdccs_abnormal', actualSignVolume: 7.5, reason: '少料' },
    { checkState: 'ptdccs_normal', actualSignVolume: 8, reason: '' },
  ])
  // Each correction has returned to the same results, so going back once leaves them.
  await page.goBack()
  await expect(button(page, '货单对账')).toBeVisible()
})

test('if the camera fails to open, the reconciliation page reports that and not an invalid waybill', async ({
  page,
  signIn,
}) => {
  await page.addInitScript(() => {
    const staticMethods = { getSupportedFormats: () => Promise.resolve(['qr_code']) }
    Object.assign(window, { BarcodeDetector: Object.assign(function detector() {}, staticMethods) })
  })
  await signIn('finance')
  await button(page, '货单对账').click()
  await expect(page.getByText('请扫描货单二维码')).toBeVisible()
  await button(page, '开始扫描').click()
  await expect(page.getByText('摄像头无法打开，请检查相机权限后重试')).toBeVisible()
  await expect(page.getByText('请扫描货单二维码')).toBeVisible()
  await expect(page.getByText('无效货单')).toBeHidden()
})

test('without a scanner, the user types the waybill numbers and can correct a wrong digit', async ({
  page,
  server,
  signIn,
}) => {
  await page.addInitScript(() => Object.assign(window, { BarcodeDetector: undefined }))
  await prepareSite(page, server)
  await signIn('finance')
  await button(page, '货单对账').click()
  await button(page, '开始扫描').click()
  const number = page.getByRole('dialog', { name: '请输入完整的货单号' }).getByRole('textbox')
  await expect(number).toBeFocused()
  await page.keyboard.type('DONE9')
  await page.reload()
  await expect(number).toHaveValue('DONE9')
  await expect(number).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(page.getByText('货单号不存在')).toBeVisible()
  await button(page, '手动输入货单号').click()
  await expect(number).toBeFocused()
  await page.keyboard.press('Backspace')
  await page.keyboard.type('1')
  await page.keyboard.press('Enter')
  await expect(page.getByText('DONE1')).toBeVisible()

  // The app restarts. The difference must not be reported for the next waybill.
  await button(page, '有差异').click()
  await field(page, '签收方量').getByRole('textbox').fill('0')
  await page.reload()
  await expect(field(page, '签收方量').getByRole('textbox')).toHaveValue('0')
  await expect(page.getByText('DONE1')).toBeVisible()
  await button(page, '取消').click()
  await expect(page.getByText('放弃填写?')).toBeVisible()
  await button(page, '继续填写').click()

  await button(page, '确认并继续').click()
  await expect(page.getByText('对账结果已提交')).toBeVisible()
  await expect(number).toBeFocused()
  await expect(number).toHaveValue('')
  await page.goBack()
  await expect(button(page, '手动输入货单号')).toBeFocused()
  await page.goBack()
  await expect(button(page, '货单对账')).toBeVisible()
  await expect(number).toBeHidden()
})

test('a driver can report a broken truck, and its repair only ten minutes later', async ({ page, server, signIn }) => {
  const { driver } = await prepareSite(page, server)
  const truck = { carID: 'truck', code: '08', plateNumber: '浙A00008', species: 'scsp_mixer', driverIDs: driver }
  await server.replace('cars', [{ ...truck, driverID: driver, state: 'scst_in' }])
  await signIn('driver')
  await openPage(page, '我的')
  await page.getByRole('button', { name: /我的车辆/ }).click()
  await expect(page.getByRole('heading', { name: '浙A00008-绑定' })).toBeVisible()

  await button(page, '报修').click()
  const reason = field(page, '原因').getByRole('textbox')
  await reason.fill('')
  await button(page, '确认').click()
  await expect(page.getByText('报修原因不能为空')).toBeVisible()
  await button(page, '选择').click()
  await button(page, '车辆启动不了').click()
  await addPhoto(page)
  await expect.poll(() => countStoredPictures(page)).toBe(1)
  await page.reload()
  await expect(button(page, '查看图片')).toBeVisible()

  // The driver cancels the form. After a reload, it stays closed, but still contains their input.
  await button(page, '取消').click()
  await page.reload()
  await expect(page.getByRole('heading', { name: '浙A00008-绑定' })).toBeVisible()
  await button(page, '报修').click()
  await server.fail({ path: '/bills/api/v1/prd-task-msg', method: 'POST', message: 'busy', times: 1 })
  await button(page, '确认').click()
  await expect(page.getByText('消息错误：busy')).toBeVisible()
  await expect(reason).toHaveValue('车辆启动不了')

  // Without its photo, the report can be sent again, although the truck is already out of service.
  await server.fail({ path: '/base/api/v1/fs/upload', status: 500, times: 2 })
  await button(page, '确认').click()
  await expect(page.getByText('消息发送成功，但附件未能上传')).toBeVisible()
  await page.locator('.kro-alert').getByRole('button').click()
  await expect(page.locator('.kro-alert')).toBeHidden()
  await button(page, '确认').click()
  await expect(page.getByText('消息发送成功', { exact: true })).toBeVisible()
  await expect(reason).toBeHidden()
  expect((await getReports(server)).at(-1)).toMatchObject({
    type: 'report_mixing_car_breakdown',
    carID: 'truck',
    body: '车辆启动不了',
    attachments: [{ type: 'image' }],
  })

  await button(page, '维修完成').click()
  await expect(page.getByText('10分钟内只能回报1次(还剩10分钟)')).toBeVisible()
  await page.clock.setFixedTime(after(10))
  await button(page, '维修完成').click()
  await expect(page.getByText('消息发送成功', { exact: true })).toBeVisible()
  expect((await getReports(server)).at(-1)).toMatchObject({ type: 'report_mixing_car_maintenance_completed' })

  // After the driver has cancelled the form, they can leave the page without a question, also after a reload.
  await button(page, '报修').click()
  await reason.fill('刹车异响')
  await addPhoto(page)
  await button(page, '取消').click()
  await page.reload()
  await expect(page.getByRole('heading', { name: '浙A00008-绑定' })).toBeVisible()
  await button(page, '返回').click()
  await expect(page.getByRole('button', { name: /我的车辆/ })).toBeVisible()
})
