import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { runInBackground } from '@/store/requests/background'
import { askUser } from '@/ui/alert'
import KroTaskPlanForProject from './KroTaskPlanForProject.vue'
import { usePlans } from './usePlans'

vi.mock('@/ui/alert')
const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

it('removes a deleted plan from the list after a lost response, as soon as the device is back online', async () => {
  await signInAs('scheduler', server)
  const page = mount(KroTaskPlanForProject, { global: { config: { errorHandler: () => undefined } } })
  const countPlans = () => page.findAll('.van-button').length
  await expect.poll(countPlans).toBeGreaterThan(0)
  const count = countPlans()

  vi.mocked(askUser).mockResolvedValue(true)
  const offline = { path: '/', lost: true }
  server.fail(offline)
  server.fail({ path: pathOf('TASKS_BATCH_PLAN_URL'), method: 'DELETE', lost: true, processed: true, times: 1 })
  await page.get('.van-button').trigger('click')
  await expect.poll(() => page.find('.van-button--loading').exists()).toBe(false)
  expect(countPlans()).toBe(count)

  offline.lost = false
  window.dispatchEvent(new Event('online'))
  await expect.poll(countPlans).toBe(count - 1)
  page.unmount()
})

it('shows running plans and then the newest ones first, even if the projects need several requests', async () => {
  await signInAs('scheduler', server)
  const { batchPlans } = server.world
  const [plan] = batchPlans.rows
  if (!plan) throw new Error('no plan')
  const addPlan = (contractID: string, state: string, createTime: string) =>
    batchPlans.add({ ...plan, sid: `${state} ${createTime}`, state, createTime, prdTask: { contractID } })
  const contractIDs = Array.from({ length: 101 }, (_, index) => `project${index}`)
  addPlan('project0', 'ptbps_doing', '2024-05-18')
  addPlan('project0', 'ptbps_done', '2024-05-20')
  addPlan('project100', 'ptbps_doing', '2024-05-19')
  const lists: ReturnType<typeof usePlans>[] = []
  const page = mount({ setup: () => void lists.push(usePlans(() => contractIDs)), render: () => null })
  await expect
    .poll(() => lists[0]?.record.current?.plans.map(({ sid }) => sid))
    .toEqual(['ptbps_doing 2024-05-19', 'ptbps_doing 2024-05-18', 'ptbps_done 2024-05-20'])
  page.unmount()
})

it('keeps the plans and the closed projects when a reload in the background fails or succeeds', async () => {
  await signInAs('scheduler', server)
  const onReload = vi.fn()
  const lists: ReturnType<typeof usePlans>[] = []
  const page = mount({ setup: () => void lists.push(usePlans(() => 'all', onReload)), render: () => null })
  const [{ record } = { record: undefined }] = lists
  await expect.poll(() => record?.current?.plans.length).toBeGreaterThan(0)
  expect(onReload).toHaveBeenCalledTimes(1)

  const offline = { path: '/', lost: true }
  server.fail(offline)
  await runInBackground(async () => expect(await record?.refresh()).toBe(false))
  expect(record?.current?.plans.length).toBeGreaterThan(0)
  offline.lost = false
  await runInBackground(async () => record?.refresh())
  expect(onReload).toHaveBeenCalledTimes(1)
  await record?.refresh()
  expect(onReload).toHaveBeenCalledTimes(2)
  page.unmount()
})
