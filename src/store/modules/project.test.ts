import { beforeEach, describe, expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import type { Project } from '../records/project'
import { useProjectStore } from './project'
import { useRightStore } from './right'

const server = useLocalServer()
useTestStore()

const project = (contractID: string): Project => ({ contractID, contractNo: '', projectName: '', customerName: '' })
const projects = (...ids: string[]) => ({ data: ids.map(project), total: 35 })
const idsOf = (rows?: Project[]) => rows?.map(({ contractID }) => contractID)

it.each<[managed: string[] | undefined, others: string[] | undefined, merged: string[] | undefined]>([
  [
    ['a', 'b'],
    ['b', 'c'],
    ['a', 'b', 'c'],
  ],
  [[], ['b', 'c'], ['b', 'c']],
  [undefined, ['c'], ['c']],
  [undefined, undefined, undefined],
])('lists managed projects %j before the other projects %j of a customer, without duplicates', (...lists) => {
  const [managed, others, merged] = lists
  const store = useProjectStore()
  if (managed) store.setCustomerManagerProjects({ value: projects(...managed) })
  if (others) store.setCustomerWorkerProjects({ value: projects(...others) })
  expect(idsOf(store.getCustomerProjects)).toEqual(merged)
  expect(idsOf(store.customerManagerProjects?.data)).toEqual(managed)
})

it('counts the loaded search results separately from the total on the server', () => {
  const store = useProjectStore()
  store.appendProjectsForSearch({ value: projects('a') })
  store.setProjectsForSearch({ value: projects('a', 'b') })
  store.appendProjectsForSearch({ value: projects('c') })
  expect([store.getProjectForSearchTotal, store.getProjectsTotalCount]).toEqual([3, 35])
})

describe('the right to submit orders', () => {
  const mayOrder = () => useRightStore().judgeHasRight('construction-login.add-order')

  beforeEach(async () => {
    await signInAs('customer', server)
  })

  it('is limited to managed projects for customers', () => {
    const store = useProjectStore()
    expect(mayOrder()).toBe(true)
    store.setCurProjectInfo(project('managed'))
    expect(mayOrder()).toBe(false)

    store.setCustomerManagerProjects({ value: projects('managed') })
    store.setCurProjectInfo(project('managed'))
    expect(mayOrder()).toBe(true)
    store.setProjectInfo({ value: { data: project('other') } })
    expect(mayOrder()).toBe(false)
    store.setCurProjectInfo(null)
    expect(mayOrder()).toBe(false)
  })

  it('is not limited for other role groups', async () => {
    await signInAs('sale', server)
    useProjectStore().setCurProjectInfo(project('other'))
    expect(useRightStore().curNoButtonRights).toEqual([])
  })
})
