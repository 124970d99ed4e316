import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { nextTick } from 'vue'
import { useLocalServer } from '@devserver/testing'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { useAppStore } from '@/store/modules/app'
import { useProjectStore } from '@/store/modules/project'
import { leaveScreen } from '@/store/requests/context'
import { signInAs, useTestStore } from '@/testing/testStore'
import { blockTaps } from '@/ui/blockTaps'
import { LocalStore } from '@/util/localStore'
import KroOrderList from './KroOrderList.vue'

vi.mock('@/ui/blockTaps', { spy: true })
const server = useLocalServer()
useTestStore()

async function openList() {
  registerEvents(StepRegistry)
  await signInAs('customer', server)
  const page = mount(KroOrderList)
  onTestFinished(() => page.unmount())
  return { page, getButton: () => page.getComponent({ name: 'ListPage' }).props('create')?.label }
}

const findRequests = (name: string) => server.requests().filter(({ path }) => path.includes(`/${name}/`))
const getFilters = () => findRequests('prd-task-worker-manager').map(({ query }) => query.filter)

it('lets customers order when back online, even if their projects have failed to load', async () => {
  for (const name of ['construction-manager-contract', 'contact-active-contract'])
    // Requests that read data are repeated once.
    server.fail({ path: `/bills/api/v1/${name}`, lost: true, times: 2 })
  const { getButton } = await openList()
  await vi.waitFor(() => expect(getFilters()).toHaveLength(1))
  expect(getButton()).toBeUndefined()
  vi.mocked(blockTaps).mockClear()

  window.dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(getButton()).toBe('我要下单'))
  // The list then contains only the orders of the selected project.
  await vi.waitFor(() => expect(getFilters()).toMatchObject([{}, { contractID: expect.any(String) }]))
  // A tap could hit an order that has just moved.
  await vi.waitFor(() => expect(blockTaps).toHaveBeenCalledOnce())
})

it('loads the orders only once if the first request for the projects ends after a later one', async () => {
  const slow = { path: '/bills/api/v1/construction-manager-contract', blocked: true, times: 1 }
  server.fail(slow)
  const { page, getButton } = await openList()
  await vi.waitFor(() => expect(slow.times).toBe(0))
  window.dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(page.find('.row').exists()).toBe(true))
  slow.blocked = false
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(getButton()).toBe('我要下单')
  expect(getFilters()).toHaveLength(1)
})

it("shows the current project's name while only a list without it has loaded", async () => {
  const slow = { path: '/bills/api/v1/contact-active-contract', blocked: true }
  server.fail(slow)
  LocalStore.set('curProjectForOrder', JSON.stringify({ contractID: 'harbour', projectName: '海港仓库' }))
  await openList()
  await vi.waitFor(() => expect(useProjectStore().customerManagerProjects).not.toBeNull())
  await nextTick()
  const { title, titleList } = useAppStore().toolBar
  expect([title.title, title.visible, titleList.visible]).toEqual(['海港仓库', true, false])
  slow.blocked = false
})

it('stops loading the projects when the service refuses', async () => {
  server.fail({ path: '/bills/api/v1/construction-manager-contract', status: 403, message: 'access denied' })
  await openList()
  const waitForRequests = (count: number) =>
    vi.waitFor(() => expect(findRequests('construction-manager-contract')).toHaveLength(count))
  await waitForRequests(1)
  window.dispatchEvent(new Event('online'))
  await waitForRequests(2)
  window.dispatchEvent(new Event('online'))
  await new Promise((resolve) => setTimeout(resolve, 100))
  await waitForRequests(2)
})

it('selects no project after the user has left the list, because an order of another project may be open', async () => {
  const path = '/bills/api/v1/construction-manager-contract'
  server.fail({ path, lost: true, times: 2 })
  await openList()
  const projects = useProjectStore()
  await vi.waitFor(() => expect(findRequests('construction-manager-contract')).toHaveLength(2))
  await vi.waitFor(() => expect(projects.getCustomerProjects).toBeDefined())
  projects.setCurProjectInfo(projects.getCustomerProjects?.[0] ?? null)

  server.fail({ path, delay: 50 })
  window.dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(findRequests('construction-manager-contract')).toHaveLength(3))
  leaveScreen()
  projects.setCurProjectInfo(null)
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(projects.getCurProjectInfo).toBeUndefined()
})
