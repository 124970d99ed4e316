import { button } from './fields'
import { enforceContentPolicy, expect, openApp, test } from './fixtures'

test('the pages of a document fill the width of a phone', async ({ page, signIn }) => {
  await openApp(page, '/?phone=android')
  await signIn('customer')
  await button(page, '配比').click()
  await expect(button(page, '下载')).toBeInViewport()
  expect((await page.locator('canvas').boundingBox())?.width).toBe(375)
})

test("printing from a phone's browser fits a document to the width of the paper", async ({ page, signIn }) => {
  await enforceContentPolicy(page)
  await page.addInitScript(() => Object.defineProperty(navigator, 'userAgent', { value: 'Android' }))
  await signIn('customer')
  await button(page, '配比').click()
  await button(page, '打印').click()
  const picture = page.frameLocator('#print-iframe').locator('img')
  expect(await picture.evaluate((img: HTMLImageElement) => img.width - img.ownerDocument.body.clientWidth)).toBe(0)
})
