import type { Page } from '@playwright/test'
import { expect, openClient, test, type Server } from './fixtures'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => page.getByRole('group', { name })
const text = (page: Page, name: string) => field(page, name).getByRole('textbox')
const reports = async (server: Server) =>
  (await server.requests()).filter(({ method, path }) => method === 'POST' && path.endsWith('/api/v1/prd-task-msg'))

/** Lets the phone end the client as soon as the user leaves it, for example for the camera. */
const runShort = (page: Page) =>
  page.evaluate(() => {
    if (window.__phone__) window.__phone__.state.endsClient = true
  })

async function openReport(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: '货单' }).click()
  await page.getByRole('article').first().click()
  await button(page, '异常反馈').click()
}

async function take(page: Page, what: '拍照' | '拍短视频'): Promise<void> {
  await button(page, '拍摄').click()
  await button(page, what).click()
}

test('a phone that ends the client while its camera is open costs no word and no picture', async ({
  page,
  server,
  signIn,
}) => {
  await openClient(page, '/?phone=android')
  await signIn('driver')
  await openReport(page)
  await button(page, '交通事故').click()
  await text(page, '其他问题').fill('右后轮也坏了')
  await take(page, '拍照')
  await expect(button(page, '查看图片')).toHaveCount(1)

  await runShort(page)
  await take(page, '拍照')
  await expect(page.getByText('已恢复您未提交的内容')).toBeVisible()
  await expect(button(page, '查看图片')).toHaveCount(2)
  await expect(text(page, '其他问题')).toHaveValue('右后轮也坏了')
  await expect(button(page, '交通事故')).toHaveAttribute('aria-pressed', 'true')

  await runShort(page)
  await take(page, '拍短视频')
  await expect(page.getByText('视频没有保存下来，请重新拍摄')).toBeVisible()
  await expect(button(page, '查看图片')).toHaveCount(2)

  await button(page, '发送').click()
  await expect(button(page, '异常反馈')).toBeVisible()
  const [sent] = await reports(server)
  expect(sent?.body).toMatchObject({ attachments: [{ type: 'image' }, { type: 'image' }] })
  expect(sent?.body?.body).toContain('右后轮也坏了')

  // A report that has been sent is not restored.
  await page.reload()
  await expect(page).toHaveURL(/#\/homepagedriver$/)
})

test('what was half-filled comes back until it is sent or given up, and passwords never do', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('driver')
  await openReport(page)
  await text(page, '其他问题').fill('路上有积水')

  // The page is reloaded before the answer has come.
  await server.fail({ path: '/bills/api/v1/prd-task-msg', method: 'POST', delay: 60_000 })
  await button(page, '发送').click()
  await expect.poll(async () => (await reports(server)).length).toBe(1)
  await server.mend()
  await page.reload()
  await button(page, '确认').click()
  await expect(page.getByText('可能已经成功，请核对后再提交')).toBeHidden()
  await expect(text(page, '其他问题')).toHaveValue('路上有积水')
  expect(await reports(server)).toHaveLength(1)

  await button(page, '返回').click()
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
