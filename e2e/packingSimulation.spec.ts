import { expect, test } from './fixtures'

/** Positions of balls that fill the box completely. */
const packedPositions = Array.from({ length: 1000 }, (_, index) => [
  1 + 2 * (index % 10),
  1 + 2 * (Math.floor(index / 10) % 10),
  1 + 2 * Math.floor(index / 100),
])

test('the packing simulation shows the stones of a sample with their measurements, and can shake the box', async ({
  page,
  signIn,
}) => {
  await page.route(/learning\/pic\/batch\/\w/, async (route) => {
    const response = await route.fetch()
    const batch = await response.json()
    const bin = (qty: number) => ({ size: '', qty, quality: 0, flakinessQty: 0 })
    batch.screenData.stoneDistributeAll = [...Array.from({ length: 19 }, () => bin(0)), bin(1000)]
    await route.fulfill({ response, json: batch })
  })
  // The frames come from another origin, which must not receive the user's token.
  let isMissing = true
  const frameRequests: string[] = []
  await page.route('https://files.example/**', async (route) => {
    const { authorization = '' } = route.request().headers()
    frameRequests.push(route.request().url() + authorization)
    const headers = { 'Access-Control-Allow-Origin': '*' }
    await route.fulfill(isMissing ? { status: 404, headers } : { json: [packedPositions, packedPositions], headers })
  })
  const shakenPositions: unknown[] = []
  await page.route(/\/cube-three\/simulation/, async (route) => {
    const { ballPositions } = route.request().postDataJSON()
    if (ballPositions) shakenPositions.push(ballPositions)
    await route.fulfill({ body: 'https://files.example/frames' })
  })

  await signIn('zel')
  await page.getByText('识别历史').first().click()
  await page.locator('.kro-card').first().click()
  await page.getByRole('button', { name: '点击查看模型' }).click()
  await expect(page.getByText('模型加载失败')).toBeVisible()
  isMissing = false
  await page.getByRole('button', { name: '重试' }).click()
  for (const text of ['颗粒总数: 1000', '总质量: 11.18', '堆积密度: 1.40', '空隙率: 47.64'])
    await expect(page.getByText(text, { exact: true })).toBeVisible()

  await page.getByRole('button', { name: '摇动' }).click()
  await expect.poll(() => shakenPositions).toEqual([packedPositions])
  await expect.poll(() => frameRequests).toEqual(Array(3).fill('https://files.example/frames'))
})
