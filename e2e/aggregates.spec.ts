import type { Page } from '@playwright/test'
import { button } from './fields'
import { expect, openApp, pullDown, test } from './fixtures'

const getSieveRow = (page: Page, sieveSize: string) =>
  page.getByRole('row').filter({ has: page.getByRole('cell', { name: sieveSize, exact: true }) })

test('a sample can be photographed, edited and named, and the history shows it as saved', async ({
  page,
  server,
  signIn,
}) => {
  const getSentBodies = async () =>
    (await server.requests()).filter(({ method }) => method === 'PUT').map(({ body }) => body)
  await openApp(page, '/?phone=android')
  await signIn('zel')
  await page.getByText('Tessaro').click()
  await button(page, '汇总识别结果').click()
  await expect(page.getByText('请先采集数据')).toBeVisible()
  await button(page, '拍摄').click()
  await expect(page.getByText('第1次识别')).toBeVisible()
  // The phone ends the app while the camera is open. After the restart, the picture is added to the sample.
  await page.evaluate(() => window.__phone__ && (window.__phone__.state.killsApp = true))
  await button(page, '拍摄').click()
  await expect(page.getByText('第2次识别')).toBeVisible()
  await expect(page.getByText('第1次识别')).toBeVisible()
  await button(page, '返回').click()
  await expect(page.getByText('放弃汇总?')).toBeVisible()
  await button(page, '继续填写').click()
  await server.fail({ path: '/learn/api/v1/learning/pic/chart', status: 504, processed: true, times: 1 })
  await button(page, '拍摄').click()
  await expect(page.getByText('服务器访问异常')).toBeVisible()
  // Deletions succeed without a response. Saving the summary then fails twice.
  await server.fail({ path: '/learn/api/v1/learning/pic/record', status: 504, processed: true })
  await server.fail({ path: '/learn/api/v1/learning/pic/batch', method: 'PUT', status: 500, times: 2 })
  await button(page, '删除').first().click()
  await expect(page.getByText('第2次识别')).toBeHidden()
  await button(page, '汇总识别结果').click()
  await server.clearFaultsAfterUse()
  await expect(button(page, '汇总识别结果')).toBeEnabled()
  await expect(page.getByText('汇总成功').first()).toBeHidden()
  await button(page, '汇总识别结果').click()
  await expect(page.getByText('汇总成功').first()).toBeVisible()
  await expect(page.getByText('拟合质量不足，识别结果仅供参考！')).toBeVisible()
  // Each picture shows about 750 stones. The picture whose response was lost must not count.
  const total = page.getByRole('row', { name: '总颗粒数' }).getByRole('cell').last()
  await expect(total).toHaveText(/^\d{3}$/)
  await expect(getSieveRow(page, '2.36').getByRole('cell').nth(2)).toHaveText('100.00%')
  await button(page, '拍摄').click()
  await expect(page.getByText('第2次识别')).toBeVisible()
  await expect(total).toHaveText(/^1\d{3}$/)

  // Cancelled edits are no longer shown, and renaming the sample does not save them.
  const percentage = getSieveRow(page, '31.5').getByRole('cell').nth(2)
  const before = String(await percentage.textContent())
  await button(page, '手动编辑筛余量').click()
  await page.getByLabel('筛余量 31.5').fill('9000')
  await page.getByLabel('筛余量 31.5').blur()
  await expect(percentage).not.toHaveText(before)
  await button(page, '取消').click()
  await button(page, '放弃').click()
  await expect(percentage).toHaveText(before)
  await button(page, '编辑样品名称').click()
  await expect(page.getByRole('textbox', { name: '样品名称' })).toBeFocused()
  await page.keyboard.type('三号料堆')
  await button(page, '确认并修改').click()
  await expect(page.getByText('样品名称编辑成功')).toBeVisible()
  // The service expects milligrams.
  expect(JSON.stringify((await getSentBodies()).at(-1))).not.toContain('"screen":9000000')

  await button(page, '手动编辑筛余量').click()
  await page.getByLabel('筛余量 31.5').fill('1000')
  await page.getByLabel('筛余量 31.5').blur()
  await button(page, '确认并上传').click()
  await expect(page.getByText('筛余量编辑成功')).toBeVisible()

  // The phone ends the app again, now while the user is editing. A new picture only changes the calculated percentages.
  await button(page, '手动编辑筛余量').click()
  await page.getByLabel('筛余量 26.5').fill('500')
  await button(page, '编辑样品名称').click()
  await page.getByRole('textbox', { name: '样品名称' }).fill('四号料堆')
  await page.evaluate(() => window.__phone__ && (window.__phone__.state.killsApp = true))
  await button(page, '拍摄').click()
  await expect(page.getByText('第3次识别')).toBeVisible()
  await expect(page.getByLabel('筛余量 31.5')).toHaveValue('1000.00')
  await expect(page.getByLabel('筛余量 26.5')).toHaveValue('500.00')
  await expect(page.getByRole('textbox', { name: '样品名称' })).toHaveValue('四号料堆')
  await button(page, '确认并修改').click()
  await expect(page.getByText('样品名称编辑成功')).toBeVisible()
  await button(page, '确认并上传').click()
  await expect(page.getByText('筛余量编辑成功')).toBeVisible()
  await button(page, '删除').first().click()
  await expect(page.getByText('第3次识别')).toBeHidden()
  await expect(getSieveRow(page, '31.5')).toContainText('1000.00')

  // The summary saves a name and masses that have just been typed.
  await button(page, '编辑样品名称').click()
  await page.getByRole('textbox', { name: '样品名称' }).fill('五号料堆')
  await button(page, '手动编辑筛余量').click()
  await page.getByLabel('筛余量 19', { exact: true }).fill('281')
  await button(page, '汇总识别结果').click()
  await expect(page.getByText('汇总成功').first()).toBeVisible()
  await expect(getSieveRow(page, '19')).toContainText('281.00')
  // The mass is insufficient, so the app restores the sample after a restart. A third picture completes it.
  await page.reload()
  await expect(page.getByText('拟合质量不足，识别结果仅供参考！')).toBeVisible()
  await button(page, '拍摄').click()
  await expect(page.getByText(/已加入试验\d+（五号料堆）/)).toBeVisible()
  await expect(page.getByText('拟合质量不足，识别结果仅供参考！')).toBeHidden()
  await button(page, '汇总识别结果').click()
  await expect(page.getByText('汇总成功').first()).toBeVisible()
  // The sample is finished, so the app doesn't restore it after a restart.
  await page.reload()
  await page.getByText('识别历史').click()
  await page.getByRole('heading', { name: '五号料堆' }).click()
  await expect(page.getByText('识别结果：')).toBeVisible()
  await expect(page.getByText(/第\d次识别/)).toHaveCount(3)
  await expect(getSieveRow(page, '31.5')).toContainText('1000.00')
  await expect(getSieveRow(page, '26.5')).toContainText('500.00')
  await expect(getSieveRow(page, '19')).toContainText('281.00')
  await expect(page.getByRole('img', { name: '级配曲线' })).toBeVisible()

  await button(page, '手动编辑筛余量').click()
  await page.getByLabel('筛余量 31.5').fill('900')
  await page.getByLabel('筛余量 31.5').blur()
  await page.locator('.scroll-container').evaluate((box) => (box.scrollTop = 0))
  await pullDown(page)
  await expect(page.getByText('加载完成')).toBeVisible()
  await expect(page.getByLabel('筛余量 31.5')).toHaveValue('900.00')
})
