import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { HOME_PLANT } from '@devserver/world/seed/tenants'
import { useEquipmentStore } from '@/store/modules/equipment'
import { trackChange } from '@/store/requests/inFlight'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroPatrolMyTask from './KroPatrolMyTask.vue'

useTestStore()
const server = useLocalServer()

/** Opens the page while the patrols fail to load. */
function openPage() {
  // Requests that read data are repeated once.
  server.fail({ path: '/warehouse/api/v1/eqm/inspection-list', lost: true, times: 2 })
  const page = mount(KroPatrolMyTask)
  onTestFinished(() => page.unmount())
  return page
}

it('shows the tasks while the patrols fail to load, and loads the patrols when back online', async () => {
  await signInAs('equipment', server)
  const page = openPage()
  await expect.poll(() => page.text()).toContain('1#搅拌主机点检')
  expect(page.text()).not.toContain('搅拌楼日常巡检')
  expect(page.text()).toContain('我的巡检项目：–')
  window.dispatchEvent(new Event('online'))
  await expect.poll(() => page.text()).toContain('搅拌楼日常巡检')
})

it('shows an error if the patrols fail to load and there are no tasks, and loads them after a tap on retry', async () => {
  await signInAs('equipment', server)
  server.world.patrolTasks.rows.length = 0
  const page = openPage()
  await expect.poll(() => page.text()).toContain('信息加载失败')
  await page.get('.kro-loading button').trigger('click')
  await expect.poll(() => page.text()).toContain('搅拌楼日常巡检')
  await expect.poll(() => page.text()).toContain('暂没有巡检任务！')
})

it('loads all patrols and tasks while the user scrolls, and reloads them all after a change', async () => {
  await signInAs('equipment', server)
  for (const records of [server.world.patrolProjects, server.world.patrolTasks]) {
    while (records.rows.length < 25)
      records.add({ sid: records.newID(), tid: HOME_PLANT, name: '巡检', createTime: '' })
  }
  const page = openPage()
  const getList = () => page.getComponent({ name: 'ListPage' }).props('list')
  const scrollToEnd = () => getList().hasMore && getList().loadMore()
  const equipment = useEquipmentStore()
  const countRows = () => [equipment.getAllPatrolProjects.length, equipment.getAllPatrolTasks.length]
  await expect.poll(() => (scrollToEnd(), countRows())).toEqual([25, 25])

  server.requests().length = 0
  trackChange(Promise.resolve())
  await expect.poll(() => server.requests().map(({ query }) => query.limit)).toEqual(['40', '40'])
})
