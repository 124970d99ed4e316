import type { Page } from '@playwright/test'
import { DEMO_PASSWORD, demoMobileNo } from '../devserver/accounts'
import { pathOf } from '../devserver/app'
import { E2E_START_TIME } from '../devserver/world/clock'
import type { Order } from '../devserver/world/plantTypes'
import { button, field } from './fields'
import { expect, openApp, switchEdition, test, type Server } from './fixtures'
import { getField, RECORD, tap } from './screenActions'

const RESTORED = '已恢复您未提交的内容'
const textField = (page: Page, name: string) => field(page, name).getByRole('textbox')
const getReports = async (server: Server) =>
  (await server.requests()).filter(({ method, path }) => method === 'POST' && path.endsWith('/api/v1/prd-task-msg'))

/** Makes the phone end the app as soon as the user leaves it, for example for the camera. */
const endAppWhenLeft = (page: Page) =>
  page.evaluate(() => {
    if (window.__phone__) window.__phone__.state.killsApp = true
  })

async function openReport(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: '货单' }).click()
  await page.getByRole('article').first().click()
  await button(page, '异常反馈').click()
}

async function openCamera(page: Page, mode: '拍照' | '拍短视频'): Promise<void> {
  await button(page, '拍摄').click()
  await button(page, mode).click()
}

test('a report keeps its text and pictures if the phone ends the app while the camera is open', async ({
  page,
  server,
  signIn,
}) => {
  await openApp(page, '/?phone=android')
  await signIn('driver')
  await openReport(page)
  await button(page, '交通事故').click()
  await textField(page, '其他问题').fill('右后轮也坏了')
  await openCamera(page, '拍照')
  await expect(button(page, '查看图片')).toHaveCount(1)

  await endAppWhenLeft(page)
  await openCamera(page, '拍照')
  await expect(page.getByText(RESTORED)).toBeVisible()
  await expect(button(page, '查看图片')).toHaveCount(2)
  await expect(textField(page, '其他问题')).toHaveValue('右后轮也坏了')
  await expect(button(page, '交通事故')).toHaveAttribute('aria-pressed', 'true')

  await endAppWhenLeft(page)
  await openCamera(page, '拍短视频')
  await expect(page.getByText('视频没有保存下来，请重新拍摄')).toBeVisible()
  await expect(button(page, '查看图片')).toHaveCount(2)

  await button(page, '发送').click()
  await expect(button(page, '异常反馈')).toBeVisible()
  const [sent] = await getReports(server)
  expect(sent?.body).toMatchObject({ attachments: [{ type: 'image' }, { type: 'image' }] })
  expect(sent?.body?.body).toContain('右后轮也坏了')

  // A report that has been sent is not restored.
  await page.reload()
  await expect(page).toHaveURL(/#\/homepagedriver$/)
})

test('drafts are restored until they are sent or discarded, and passwords never are', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('driver')
  await openReport(page)
  await textField(page, '其他问题').fill('路上有积水')

  // The page reloads before the response arrives, and the first request after the reload fails.
  await page.route(/prd-task-msg$/, (route) => void route.fetch(), { times: 1 })
  await button(page, '发送').click()
  await expect.poll(async () => (await getReports(server)).length).toBe(1)
  await server.fail({ path: '/user/api/v1/auth/token/new', lost: true })
  await page.reload()
  await expect(page.getByText('网络请求失败')).toBeVisible()
  await server.clearFaultsAfterUse()
  await button(page, '重试').click()
  await expect(page.getByText(RESTORED)).toBeVisible()
  await expect(textField(page, '其他问题')).toHaveValue('路上有积水')

  await button(page, '发送').click()
  await expect(page.getByText('消息发送成功')).toBeVisible()
  expect(await getReports(server)).toHaveLength(1)

  await button(page, '异常反馈').click()
  await textField(page, '其他问题').fill('轮胎漏气')
  await button(page, '返回').click()
  await button(page, '放弃').click()
  await expect(button(page, '异常反馈')).toBeVisible()
  await page.reload()
  await expect(page).toHaveURL(/#\/homepagedriver$/)

  await page.getByRole('navigation').getByRole('button', { name: '我的' }).click()
  await button(page, '修改密码').click()
  await page.getByLabel('旧密码').fill('my old secret')
  await page.reload()
  await expect(page).toHaveURL(/#\/homepagedriver$/)
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('my old secret')
})

test('a report that never left the phone is resent without confirmation, and outdated drafts are ignored', async ({
  page,
  context,
  server,
  signIn,
}) => {
  // iPhones clear `window.name` when they end a page in the background.
  await page.addInitScript(() => (window.name = ''))
  await signIn('driver')
  await openReport(page)
  await textField(page, '其他问题').fill('路上有积水')
  await context.setOffline(true)
  await button(page, '发送').click()
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await context.setOffline(false)
  await page.reload()
  await expect(textField(page, '其他问题')).toHaveValue('路上有积水')

  // A draft expires after an hour, and is useless if its screen no longer exists.
  for (const outdated of [{ time: Date.parse(E2E_START_TIME) - 3_700_000 }, { screen: 'gone' }]) {
    await page.evaluate(() => sessionStorage.setItem('draft', localStorage.getItem('savepoint') ?? ''))
    await page.addInitScript((outdatedFields) => {
      const draft = sessionStorage.getItem('draft')
      if (draft) localStorage.setItem('savepoint', JSON.stringify({ ...JSON.parse(draft), ...outdatedFields }))
      sessionStorage.removeItem('draft')
    }, outdated)
    await page.reload()
    await expect(page).toHaveURL(/#\/homepagedriver$/)
    await expect(page.getByText(RESTORED)).toBeHidden()
    await openReport(page)
    await textField(page, '其他问题').fill('路上有积水')
    await page.reload()
    await expect(textField(page, '其他问题')).toHaveValue('路上有积水')
  }

  await button(page, '发送').click()
  await expect(button(page, '异常反馈')).toBeVisible()
  expect(await getReports(server)).toHaveLength(1)
})

const formsByRole = {
  driver: { taps: ['货单', RECORD, '异常反馈'], name: '其他问题', text: '路上有积水' },
  scheduler: { taps: ['生产计划', '待配比', '变更安排'], name: '安排供货方量', text: '90' },
  pipe: { taps: ['接管任务', '新任务', '接管完成'], name: '实际接管高度', text: '28.5' },
  equipment: { taps: ['维修管理', '新建送修单'], name: '维修部位', text: '轴承' },
} as const
for (const role of ['driver', 'scheduler', 'pipe', 'equipment'] as const) {
  const { taps, name, text } = formsByRole[role]
  test(`going back asks before it discards the input in ${taps.at(-1)}, but not if the form is unchanged`, async ({
    page,
    signIn,
  }) => {
    const question = page.getByRole('dialog', { name: '放弃填写?' })
    await openApp(page, '/?phone=android')
    await signIn(role)
    for (const step of taps) await tap(page, step)
    await expect(getField(page, name)).toBeVisible()
    const form = page.url()
    await page.goBack()
    await expect(page).not.toHaveURL(form)

    await tap(page, taps.at(-1) ?? '')
    const initialText = await getField(page, name).inputValue()
    await getField(page, name).fill(text)
    const waysBack = [
      () => page.goBack(),
      () => page.evaluate(() => window.__phone__?.pressBack()),
      () => button(page, '返回').click(),
    ]
    for (const goBack of waysBack) {
      await goBack()
      await question.getByRole('button', { name: '继续填写' }).click()
      await expect(question).toBeHidden()
      await expect(page).toHaveURL(form)
      expect(parseFloat(await getField(page, name).inputValue()) || text).toEqual(parseFloat(text) || text)
    }
    await button(page, '返回').click()
    await question.getByRole('button', { name: '放弃' }).click()
    await expect(page).not.toHaveURL(form)

    await tap(page, taps.at(-1) ?? '')
    await expect(getField(page, name)).toHaveValue(initialText)
  })
}

const dialogs = [
  // The home page is already open when the draft is restored.
  { role: 'customer', taps: ['菜单', '货单对账', '手动输入货单号'], name: '货单号', text: '2024' },
  { role: 'customer', taps: ['货单', '对账', '手动输入货单号'], name: '货单号', text: '2024' },
  { role: 'sale', taps: ['订单', '我要下单', '创建临时合同'], name: '合同名称', text: '湖滨花园' },
  { role: 'sale', taps: ['订单', '待审核', '修改', '下一步', '点击编辑特性', '自定义'], name: '天数', text: '3' },
] as const
for (const { role, taps, name, text } of dialogs)
  test(`a dialog opens again with the user's input for ${name} (${taps[0]}), which is forgotten when they cancel`, async ({
    page,
    signIn,
  }) => {
    await signIn(role)
    for (const step of taps) await tap(page, step)
    const screen = page.url()
    // The cursor stays in the field.
    await getField(page, name).fill(text)
    await page.reload()
    await expect(page.getByText(RESTORED)).toBeVisible()
    await expect(getField(page, name)).toHaveValue(text)
    await tap(page, '取消')
    await expect(getField(page, name)).toBeHidden()
    // Some screens have several steps. If the app asked a question, going back would only close it.
    const goBack = async () => {
      await page.goBack()
      await expect(page).not.toHaveURL(screen, { timeout: 1000 })
    }
    await expect(goBack).toPass()
  })

test('input is kept while the user reads the terms, including the countdown for the next SMS code', async ({
  page,
  server,
}) => {
  const getStored = () => page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))
  const readTerms = async () => {
    await button(page, '《隐私政策》').click()
    await expect(page.getByText('我们收集您的手机号')).toBeVisible()
    await button(page, '返回').click()
  }
  await openApp(page)
  await page.getByLabel('手机号').fill('13900000001')
  await page.getByLabel('密码', { exact: true }).fill('my secret')
  await readTerms()
  await expect(page.getByLabel('手机号')).toHaveValue('13900000001')
  await expect(page.getByLabel('密码', { exact: true })).toHaveValue('my secret')

  await button(page, '点击注册').click()
  await page.getByLabel('姓名').fill('王芳')
  await page.getByLabel('手机号').fill('13900000002')
  await server.fail({ path: pathOf('AUTH_VCODE_FOR_MOBILENO_URL'), blocked: true })
  await button(page, '获取验证码').click()
  await server.waitForFaults()
  await readTerms()
  await expect(page.getByLabel('姓名')).toHaveValue('王芳')
  await expect(button(page, /^\d+s后重新发送/)).toBeDisabled()
  await server.clearFaults()
  await page.getByLabel('设置密码').fill('my secret')
  await readTerms()
  await expect(page.getByLabel('设置密码')).toHaveValue('my secret')
  await expect(page.getByLabel('姓名')).toHaveValue('王芳')
  await expect(button(page, /^\d+s后重新发送/)).toBeDisabled()
  await expect(page.getByText(RESTORED)).toBeHidden()
  expect(await getStored()).not.toContain('my secret')
})

test('a duplicated tab does not affect the draft in the original tab', async ({ page, context, signIn }) => {
  const firePageHide = () => page.evaluate(() => window.dispatchEvent(new Event('pagehide')))
  await signIn('driver')
  await openReport(page)
  await textField(page, '其他问题').fill('路上有积水')
  await firePageHide()
  // The duplicated tab starts with a copy of the first tab's session storage.
  const storage = await page.evaluate(() => ({ ...sessionStorage }))
  const copy = await context.newPage()
  await openApp(copy)
  await expect(copy).toHaveURL(/#\/homepagedriver$/)
  await copy.evaluate((copied) => Object.assign(sessionStorage, copied), storage)
  await firePageHide()
  await copy.reload({ waitUntil: 'networkidle' })
  await expect(copy).toHaveURL(/#\/homepagedriver$/)

  await page.reload()
  await expect(textField(page, '其他问题')).toHaveValue('路上有积水')
})

test('signing out in another tab keeps the pictures of an unsent report', async ({ page, context, signIn }) => {
  await signIn('driver')
  await openReport(page)
  const picture = { name: 'tyre.png', mimeType: 'image/png', buffer: await page.screenshot() }
  await page.locator('input[type=file]').setInputFiles(picture)
  await expect(button(page, '查看图片')).toBeVisible()

  const second = await context.newPage()
  await openApp(second)
  await second.getByRole('navigation').getByRole('button', { name: '我的' }).click()
  await second.getByRole('button', { name: /^退出登录/ }).click()
  await expect(page.getByLabel('手机号')).toBeVisible()
  await signIn('driver')
  await expect(page.getByText(RESTORED)).toBeVisible()
  await expect(button(page, '查看图片')).toBeVisible()
})

test('a restored approval shows the current data of the order', async ({ page, server, signIn }) => {
  const [order] = (await server.records<Order>('orders')).filter(({ state }) => state === 'pts_signing')
  if (!order) throw new Error('there is no order to be approved')
  await server.replace('sequences', [])
  await server.replace('orders', [{ ...order, estimatedVolume: 96, ecaSalesman: null, remark: '' }])
  await signIn('sale')
  await page.getByRole('button').filter({ hasText: order.constructionSite }).click()
  await button(page, '审核').click()
  await button(page, '下一步').click()
  await expect(field(page, '审核供货方量').getByRole('textbox')).toHaveValue('96')
  await textField(page, '施工部位').fill('地下室底板')

  await server.change('orders', order.taskID, { estimatedVolume: 222 })
  await server.fail({ path: '/bills/api/v1/sal-contract/', lost: true })
  await page.reload()
  await expect(button(page, '重试')).toBeVisible()
  await button(page, '返回').click()
  await button(page, '继续填写').click()
  await server.clearFaultsAfterUse()
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
  await expect(page.getByText('订单已变更，请核对后再提交')).toBeVisible()
  await expect(field(page, '审核供货方量').getByRole('textbox')).toHaveValue('222')
  await expect(textField(page, '施工部位')).toHaveValue('地下室底板')
})

test('after the session has ended, a draft is restored only for its user, who must still confirm a resend', async ({
  page,
  server,
  request,
  signIn,
}) => {
  const signInElsewhere = async () => {
    const data = { username: demoMobileNo('driver'), password: DEMO_PASSWORD, tid: '' }
    expect((await request.post('/user/api/v1/auth/token/new', { data })).ok()).toBe(true)
  }
  await signIn('driver')
  await openReport(page)
  await textField(page, '其他问题').fill('路上有积水')
  await page.waitForLoadState('networkidle')
  await signInElsewhere()
  await button(page, '发送').click()
  await signIn('driver')
  await expect(page.getByText(RESTORED)).toBeVisible()
  await expect(textField(page, '其他问题')).toHaveValue('路上有积水')
  await server.fail({ path: '/bills/api/v1/prd-task-msg', method: 'POST', blocked: true })
  await button(page, '发送').click()
  await server.waitForFaults()

  await signInElsewhere()
  // The next polling request finds that the session has ended.
  await expect(page.getByLabel('手机号')).toBeVisible()
  await server.clearFaultsAfterUse()
  await signIn('driver')
  await expect(textField(page, '其他问题')).toHaveValue('路上有积水')
  await button(page, '发送').click()
  await expect(page.getByText('上次提交没有收到回复，可能已经提交，是否再次提交?')).toBeVisible()
  await button(page, '否').click()
  expect(await getReports(server)).toHaveLength(2)

  await signInElsewhere()
  await expect(page.getByLabel('手机号')).toBeVisible()
  await signIn('customer')
  await expect(page).toHaveURL(/#\/homepagecustomer$/)
  const getStoredDraft = () => page.evaluate(() => localStorage.getItem('savepoint'))
  await expect.poll(getStoredDraft).toBeNull()
})

test('an application form that needs the sign-in password is not restored after a reload', async ({ page, signIn }) => {
  await switchEdition(page, 'zel')
  await signIn('noPlant')
  await button(page, '申请租户').click()
  await page.getByLabel('商户').fill('湘湖')
  await expect(button(page, '湘湖混凝土有限公司')).toBeVisible()
  await page.reload()
  await expect(page).toHaveURL(/#\/myaccountinfo$/)
  await expect(page.getByText(RESTORED)).toBeHidden()
})
