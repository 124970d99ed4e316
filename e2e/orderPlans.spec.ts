import type { Page } from '@playwright/test'
import { demoMobileNo, type DemoRole } from '../devserver/accounts'
import { button } from './fields'
import { expect, test, type Server } from './fixtures'

const row = (page: Page, text: string) => page.getByRole('button').filter({ hasText: text })

async function findUser(server: Server, role: DemoRole) {
  const users = await server.records<{ id: string; mobileNo: string; rights: string[] }>('users')
  return users.find(({ mobileNo }) => mobileNo === demoMobileNo(role)) ?? { id: '', rights: [] }
}

const plan = (sid: string, contractID: string, projectName: string) => ({
  sid,
  state: 'ptbps_doing',
  beginTime: '2024-05-20T00:00:00+08:00',
  endTime: '2024-05-26T00:00:00+08:00',
  frequency: 2,
  prdTask: { contractID, projectName, constructionSite: `部位${sid}`, pourWay: 'ptpw_self_dump', strengthNo: 'C30' },
})

test('a salesman sees only the plans of their own contracts and can delete one', async ({ page, server, signIn }) => {
  const { id, rights } = await findUser(server, 'sale')
  await server.change('users', id, { rights: rights.filter((right) => right !== 'salesman-login.manage') })
  const contracts = await server.records<{ contractID: string; salesman: { userID: string }[] }>('projects')
  const isOwnContract = ({ salesman }: (typeof contracts)[number]) => salesman.some(({ userID }) => userID === id)
  const ownContracts = contracts.filter(isOwnContract)
  const other = contracts.find((contract) => !isOwnContract(contract))
  await server.replace('batchPlans', [
    plan('1', ownContracts[0]?.contractID ?? '', '湖滨花园'),
    plan('2', ownContracts[1]?.contractID ?? '', '湖滨花园'),
    plan('3', other?.contractID ?? '', '临浦大桥'),
  ])
  await signIn('sale')
  await page.getByRole('navigation').getByRole('button', { name: '我的' }).click()
  await button(page, '任务计划').click()
  await expect(row(page, '工程:')).toHaveText([/湖滨花园.*共2个/])
  await expect(page.getByText('2024-05-20~2024-05-26')).toHaveCount(2)

  await button(page, '删除').first().click()
  await button(page, '确认').click()
  await expect(page.getByText('该任务计划已被删除')).toBeVisible()
  await expect(row(page, '工程:')).toHaveText([/湖滨花园.*共1个/])

  // A salesman without contracts sees no plans, although the server would return those of all contracts.
  for (const { contractID } of ownContracts) await server.change('projects', contractID, { salesman: [] })
  await button(page, '返回').click()
  await button(page, '任务计划').click()
  await expect(page.getByText('暂没有任务计划！')).toBeVisible()
})
