import { beforeEach, expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { useProjectStore } from '@/store/modules/project'
import type { Project } from '@/store/records/project'
import { signInAs, useTestStore } from '@/testing/testStore'
import { LocalStore } from '@/util/localStore'
import { refreshProjects, useCurrentProject } from './useCurrentProject'

useTestStore()
const server = useLocalServer()
const project = (projectName: string) => ({ contractID: projectName, projectName }) as Project
const storedName = () =>
  LocalStore.readJson('curProjectForOrder', (value): value is Project => Boolean(value))?.projectName

beforeEach(async () => {
  registerEvents(StepRegistry)
  await signInAs('customer', server)
})

it('uses the project selected since the start, or else the stored one', () => {
  LocalStore.set('curProjectForOrder', JSON.stringify(project('stored')))
  expect(useCurrentProject().value?.projectName).toBe('stored')

  useProjectStore().setCurProjectInfo(project('selected'))
  expect(useCurrentProject().value?.projectName).toBe('selected')
  expect(storedName()).toBe('selected')
  expect(server.requests()).toEqual([])
})

it.each([null, '', 'null', '{"contractID":', '{"contractID":1}'])(
  'selects the first project if the stored one is missing or invalid: %j',
  async (text) => {
    if (text !== null) LocalStore.set('curProjectForOrder', text)
    const current = useCurrentProject()
    expect(current.value).toBeUndefined()
    await vi.waitFor(() => expect(current.value).toBeDefined())

    const [first] = useProjectStore().getCustomerProjects ?? []
    expect(current.value).toEqual(first)
    expect(useProjectStore().getCurProjectInfo).toEqual(first)
    expect(storedName()).toBe(first?.projectName)
  },
)

it('selects no project if the sites that the user manages fail to load', async () => {
  server.fail({ path: '/bills/api/v1/construction-manager-contract', status: 504, times: 2 })
  expect([await refreshProjects(), useProjectStore().getCurProjectInfo]).toEqual([false, undefined])
  expect(await refreshProjects()).toBe(true)
  const [first] = useProjectStore().customerManagerProjects?.data ?? []
  expect(useProjectStore().getCurProjectInfo).toEqual(first)
})

it('selects no project for a customer without projects', async () => {
  for (const { constructionManager, constructionMember } of server.world.projects.rows) {
    constructionManager.length = constructionMember.length = 0
  }
  const current = useCurrentProject()
  await vi.waitFor(() => expect(useProjectStore().getCustomerProjects).toEqual([]))
  await new Promise((resolve) => setTimeout(resolve))
  expect(current.value).toBeUndefined()
  expect(storedName()).toBeUndefined()
})
