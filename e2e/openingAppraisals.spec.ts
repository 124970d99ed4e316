import { expect, test } from './fixtures'

test('the list for opening appraisals shows orders that are about to start or being supplied, page by page', async ({
  page,
  server,
  signIn,
}) => {
  const order = (index: number) => ({
    taskID: `order ${index}`,
    taskNo: `NO${String(index).padStart(2, '0')}`,
    constructionSite: `${index}#楼板`,
    state: index % 2 ? 'pts_opening' : 'pts_progressing',
    arrangeTime: new Date(Date.UTC(2020, 4, 20, 0, index)).toISOString(),
  })
  const closed = { ...order(99), state: 'pts_completed' }
  await server.replace('orders', [...Array.from({ length: 23 }, (_, index) => order(index + 1)), closed])
  await signIn('lab')
  await page.getByText('开盘鉴定').click()
  await expect(page.getByText('总计23单')).toBeVisible()
  const cards = page.getByRole('button').filter({ hasText: '楼板' })
  // The next page may load before the end of the previous one is in view.
  for (const count of [10, 20, 23]) {
    await expect(cards.nth(count - 1)).toBeAttached()
    await cards.last().scrollIntoViewIfNeeded()
  }
  await expect(page.getByText('已经到底了')).toBeVisible()
  await cards.last().click()
  await expect(page).toHaveURL(/#\/orderinfochange$/)
})
