import { expect, openApp, test } from './fixtures'

test('an upload that hangs can be cancelled, and the report can be sent again with its picture', async ({
  page,
  server,
  signIn,
}) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const uploading = page.getByRole('dialog', { name: '正在上传' })
  const pressBack = () => page.evaluate(() => window.__phone__?.pressBack())
  await openApp(page, '/?phone=android')
  await signIn('driver')
  await page.getByRole('navigation').getByRole('button', { name: '货单' }).click()
  await page.getByRole('article').first().click()
  await button('异常反馈').click()
  await button('交通事故').click()
  await button('拍摄').click()
  await button('拍照').click()
  await expect(button('查看图片')).toHaveCount(1)

  await server.fail({ path: '/base/api/v1/fs/upload', blocked: true })
  await button('发送').click()
  await server.waitForFaults()
  await expect(uploading).toBeVisible()
  await expect(button('取消')).toBeHidden()
  await button('取消').click()
  await expect(page.getByText('上传已取消，内容未发送')).toBeVisible()
  await expect(uploading).toBeHidden()

  await button('发送').click()
  await expect(uploading).toBeVisible()
  await pressBack()
  await expect(uploading).toBeHidden()
  await server.clearFaultsAfterUse()
  await expect(button('查看图片')).toHaveCount(1)
  await expect(button('交通事故')).toHaveAttribute('aria-pressed', 'true')

  // The response to the first attempt is lost.
  await server.fail({ path: '/base/api/v1/fs/upload', lost: true, processed: true, times: 1 })
  await button('发送').click()
  await expect(page.getByText('消息发送成功')).toBeVisible()
  const reports = (await server.requests()).filter(
    ({ method, path }) => method === 'POST' && path.endsWith('/prd-task-msg'),
  )
  expect(reports.map(({ body }) => body)).toMatchObject([{ attachments: [{ type: 'image' }] }])
})
