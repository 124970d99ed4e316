import { button } from './fields'
import { expect, test } from './fixtures'

test('the analyses of a group compare its companies, and HTML in their names is escaped', async ({
  page,
  server,
  signIn,
}) => {
  await server.add('tenants', { tid: 't3', name: '<b>丙</b>', groupID: 'plant0002' })
  // The boss opens an analysis before the home screen has received the list of companies.
  await server.fail({ path: '/user/api/v1/role-able-tenants', blocked: true, times: 1 })
  await signIn('groupBoss')
  // The first tile with this name is the analysis of the boss's own company, the last one that of the group.
  await button(page, '第2页').click()
  await button(page, '销售分析').last().click()
  const contracts = page.getByRole('region', { name: '厂商新签合同数趋势与同比(单位:个)' })
  await expect(contracts).toBeVisible()
  await server.clearFaultsAfterUse()
  await expect(contracts.getByRole('button', { name: '<b>丙</b>' })).toBeVisible()
  const getQueries = async () =>
    Object.fromEntries((await server.requests()).map(({ path, query }) => [path.replace(/.*\//, ''), query]))
  await expect.poll(getQueries).toMatchObject({
    'tenants-contract-qty': { tenants: 'plant0001,plant0002,t3', timeLimit: 'thisYear' },
    'tenants-contract-over-proportion': { tenantIds: 'plant0001,plant0002,t3' },
  })

  await button(page, '返回').click()
  await button(page, '第2页').click()
  await button(page, '生产分析').last().click()
  const materials = page.getByRole('region', { name: '厂商消耗分析' })
  await expect(materials.getByText(/公斤\/方$/)).toBeVisible()
  await materials.getByRole('button', { name: '年度' }).click()
  await expect(materials.getByText('需要查询的年份')).toBeVisible()

  const requestTo = (path: string) => expect.objectContaining({ path: `/api/v1/group/${path}` })
  await expect.poll(getQueries).toMatchObject({
    // This service expects the company IDs in quotes.
    'tenants-yield-info': { tenants: "'plant0001','plant0002','t3'", timeLimit: 'tenDays' },
    'tenants-consumes-per-volume': { groupBy: 'year', date: expect.stringMatching(/^\d{4}$/) },
  })
  expect(await server.requests()).toContainEqual(requestTo('tenants-consume-today'))
})
