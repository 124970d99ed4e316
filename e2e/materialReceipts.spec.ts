import { demoMobileNo } from '../devserver/accounts'
import { button, choose, field } from './fields'
import { countStoredPictures, expect, openApp, simulateReconnect, test } from './fixtures'

const NOW = '2024-05-20T10:00:00+08:00'

/** The text that the app recognizes on a delivery ticket. Its weights are in tonnes, without their decimal points. */
const TICKET = [
  '云石建材供应站送货单',
  '单号:YS0520',
  '品名:中砂',
  '车牌:浙A3K581',
  '毛重',
  '4935',
  '皮重',
  '1675',
  '净重',
  '3260',
]

test('a driver photographs a delivery ticket, checks the recognized data and submits the receipt', async ({
  page,
  server,
  signIn,
}) => {
  await server.replace('receipts', [])
  await openApp(page, `/?phone=ios&text=${TICKET.join(',')}`)
  await signIn('materialDriver')
  await button(page, '拍照').click()
  await expect(page.getByText('请将摄像头对准平放的票单,点击拍照')).toBeVisible()

  // The dictionary for reading tickets arrives late, and the recognition waits for it.
  let release = () => {}
  const dictionaryDelay = new Promise<void>((resolve) => (release = resolve))
  await page.route(/SvcKroQueryMaterialReceiptDictionary/, async (route) => {
    await dictionaryDelay
    await route.continue()
  })
  await button(page, '拍照').click()
  await button(page, '重拍').click()
  await button(page, '拍照').click()
  await expect(button(page, '确定')).toBeDisabled()
  release()
  await expect(page.getByText('识别成功，请查看')).toBeVisible()

  // The camera preview must have its original size again.
  await button(page, '重拍').click()
  await expect(button(page, '拍照')).toBeEnabled()
  const previewAreas = await page.evaluate(() =>
    window.__phone__?.calls.flatMap(({ method, args }) => (method === 'cameraPreview.start' ? [args[0]] : [])),
  )
  expect(previewAreas?.at(-1)).toEqual(previewAreas?.[0])
  expect(previewAreas?.[0]).toMatchObject({ width: 375 })
  await button(page, '拍照').click()
  await expect(page.getByText('识别成功，请查看')).toBeVisible()
  await button(page, '确定').click()

  await expect(field(page, '车辆毛重').getByRole('textbox')).toHaveValue('49.35')
  await expect(field(page, '车辆皮重').getByRole('textbox')).toHaveValue('16.75')
  await expect(field(page, '货物净重').getByRole('textbox')).toHaveValue('32.60')
  await expect(field(page, '货物品名')).toContainText('中砂')
  // Going back would also discard the picture of the ticket.
  await button(page, '返回').click()
  await button(page, '继续填写').click()
  // The new gross weight updates the net weight. A tap or the Tab key moves to the net weight and selects its text, so
  // typing replaces it.
  const netWeight = field(page, '货物净重').getByRole('textbox')
  await field(page, '车辆毛重').getByRole('textbox').fill('150')
  await netWeight.click()
  await page.keyboard.type('133')
  await expect(netWeight).toHaveValue('133')
  await field(page, '车辆毛重').getByRole('textbox').fill('50')
  await page.keyboard.press('Tab')
  await page.keyboard.type('33.25')
  await expect(netWeight).toHaveValue('33.25')
  await server.add('receipts', { plateNumber: '浙A3K581', state: 'mrs_transportation' })
  await button(page, '确认').click()
  await expect(page.getByText('该车辆存在未完成进货单，无法创建新的原料小票')).toBeVisible()
  await server.replace('receipts', [])
  await button(page, '确认').click()
  await expect(page.getByText('请填写完整')).toBeVisible()
  await field(page, '运输单位').getByRole('button').click()
  await button(page, '云石物流').click()
  await server.fail({ path: '/vantix/webapi/service/pqe/SvcKroQueryMaterialReceiptList', lost: true })
  await button(page, '确认').dblclick()
  await expect(page.getByText('提交成功，请等待审核')).toBeVisible()
  await expect(page).toHaveURL(/#\/homepagematerialdriver$/)
  // Until the home screen has loaded the receipt, it must not ask for a photo of a ticket.
  await expect(button(page, '重试')).toBeVisible()
  await server.clearFaultsAfterUse()
  await button(page, '重试').click()
  await expect(page.getByText('任务正在审核中，请耐心等待')).toBeVisible()

  const sent = (await server.requests()).filter(({ path }) => path.includes('SvcKroCreateMaterialReceipt'))
  expect(sent).toHaveLength(1)
  expect(sent[0]?.body).toMatchObject({ grossWeight: 50_000, tareWeight: 16_750, netWeight: 33_250 })
})

test('a driver can fill in the receipt by hand if the ticket cannot be recognized', async ({
  page,
  request,
  server,
  signIn,
}) => {
  await server.replace('receipts', [])
  await openApp(page, '/?phone=ios&fail=textReader.read,cameraPreview.start,cameraPreview.take')
  await signIn('materialDriver')
  await button(page, '拍照').click()
  await expect(page.getByText('摄像头无法打开，请检查相机权限后重试')).toBeVisible()
  await page.evaluate(() => window.__phone__?.stopFailing('cameraPreview.start'))
  await button(page, '重试').click()
  await button(page, '拍照').click()
  await expect(page.getByText('拍照失败，请重拍')).toBeVisible()
  await page.evaluate(() => window.__phone__?.stopFailing('cameraPreview.take'))
  await button(page, '重试').click()
  await page.evaluate(useLargePhoto)
  await button(page, '拍照').click()
  await expect(page.getByText('文字识别失败，请手工填写')).toBeVisible()
  await button(page, '确定').click()
  await expect(field(page, '货物净重').getByRole('textbox')).toBeVisible()

  // Once the picture is stored, a reload restores the form together with the picture.
  await expect.poll(() => countStoredPictures(page)).toBe(1)
  await page.reload()
  await expect(field(page, '货物净重').getByRole('textbox')).toBeVisible()
  for (const name of ['发货单位', '车牌编号', '运输单位', '货物品名']) {
    await field(page, name).getByRole('button').click()
    await page.getByRole('dialog').getByRole('button').first().click()
  }
  await field(page, '货物净重').getByRole('textbox').fill('20')
  const upload = page.waitForResponse(/\/fs\/upload/)
  await button(page, '确认').click()
  await expect(page.getByText('提交成功，请等待审核')).toBeVisible()
  const response = await upload
  const { data } = await response.json()
  const file = await request.get(response.url().replace('/fs/upload', data[0].uri))
  expect((await file.body()).length).toBeGreaterThan(10_000)
})

test('a photo taken while offline is kept, and the driver checks what was taken from the last receipt', async ({
  page,
  server,
  signIn,
}) => {
  await server.replace('receipts', [])
  await openApp(page, `/?phone=ios&text=${TICKET.filter((line) => !line.startsWith('品名')).join(',')}`)
  await page.evaluate(() => localStorage.setItem('lastMaterialID', 'material4'))
  await signIn('materialDriver')
  await button(page, '拍照').click()
  await expect(page.getByText('请将摄像头对准平放的票单,点击拍照')).toBeVisible()
  await server.fail({ path: '/vantix/webapi/service/pqe/SvcKroCheckMaterialReceipt', lost: true })
  await button(page, '拍照').click()
  await expect(page.getByText('网络异常，照片已保留，联网后自动继续')).toBeVisible()
  await expect(page.getByAltText('小票')).toBeVisible()
  await button(page, '返回').click()
  await button(page, '继续填写').click()
  // The phone may stop the app before it is back online.
  await page.reload()
  await expect(page.getByText('网络异常，照片已保留，联网后自动继续')).toBeVisible()
  await server.clearFaultsAfterUse()
  await simulateReconnect(page)
  await expect(page.getByText('识别成功，请查看')).toBeVisible()
  await button(page, '确定').click()

  await expect(field(page, '货物品名')).toContainText('粉煤灰')
  await expect(field(page, '货物品名')).toContainText('请核对')
  await expect(field(page, '发货单位')).not.toContainText('请核对')
  await choose(page, '货物品名', '中砂')
  await expect(field(page, '货物品名')).not.toContainText('请核对')
})

test('a driver can withdraw an unapproved receipt, and complete a delivery once the empty truck has been weighed', async ({
  page,
  server,
  signIn,
}) => {
  await page.clock.setFixedTime(NOW)
  await server.setTime(NOW)
  const now = Date.parse(NOW)
  const receipt = {
    driverMobile: demoMobileNo('materialDriver'),
    deliveryNo: 'FH01',
    materialSpeciesContent: '水泥',
    grossWeight: 45_000,
    tareWeight: 15_000,
    netWeight: 30_000,
    createTime: now,
    deliveryTime: now,
    estimatedArrivalTime: now,
    updateTime: now,
  }
  await server.replace('receipts', [
    { ...receipt, sid: 'cement', state: 'mrs_waiting' },
    { ...receipt, sid: 'sand', materialSpeciesContent: '砂', state: 'mrs_signing' },
  ])
  const row = (text: string) => page.getByRole('button').filter({ hasText: text })
  await signIn('materialDriver')
  await page.getByRole('navigation').getByRole('button', { name: '货单' }).click()
  await row('砂').click()
  await button(page, '撤销').click()
  await button(page, '确认').click()
  await expect(page.getByText('撤销货单成功')).toBeVisible()
  await expect(row('砂')).toHaveCount(0)

  await server.advanceTime(11 * 60_000)
  await row('水泥').click()
  await expect(page.locator('[aria-current=step]')).toHaveText('卸料中')
  // The plant's weighbridge measures slightly different weights than the supplier's.
  await expect(page.getByText('44.96吨')).toBeVisible()
  await button(page, '返回').click()

  await server.advanceTime(21 * 60_000)
  await row('水泥').click()
  await expect(page.getByText('29.94吨')).toBeVisible()
  await button(page, '完成').click()
  await button(page, '确认').click()
  await expect(page.getByText('完成货单成功')).toBeVisible()
  await expect(page.getByText('到达时间')).toBeVisible()
  await expect(button(page, '完成')).toBeHidden()
})

/** Gives the phone's camera a picture as large as a real one. */
function useLargePhoto() {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = 1600
  const context = canvas.getContext('2d')
  for (let index = 0; context && index < 25_600; index += 1) {
    context.fillStyle = `hsl(${Math.random() * 360} 80% 50%)`
    context.fillRect((index % 160) * 10, Math.floor(index / 160) * 10, 10, 10)
  }
  if (window.__phone__) window.__phone__.state.picture = canvas.toDataURL('image/png')
}
