import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useStatiswaybillStore } from '@/store/modules/statiswaybill'
import { signInAs, useTestStore } from '@/testing/testStore'
import { deliveryKinds } from './deliveryKinds'
import { deliveryList } from './deliveryList'

const server = useLocalServer()
useTestStore()

const row = (objectID: string, volume: number) => ({
  name: '',
  start: '',
  objectID,
  values: { 'cubic-amount': volume, 'delivery-count': volume && 1 },
})

it('loads project names only once, in batches, and lists each existing project with deliveries once', async () => {
  await signInAs('senior', server)
  const getBatchSizes = () =>
    server.requests().map(({ query }) => (query.filter as { contractID: string[] }).contractID.length)
  const [project, otherProject] = server.world.projects.rows
  const store = useStatiswaybillStore()
  const list = deliveryList(deliveryKinds().volumes, 'project')

  store.setWaybills({ value: { data: [] } })
  expect(await list.read()).toEqual({ entries: [] })
  expect(getBatchSizes()).toEqual([])

  const deletedRows = Array.from({ length: 99 }, (_, index) => row(`gone ${index}`, 50))
  const rows = [
    row(project?.contractID ?? '', 9.5),
    row(otherProject?.contractID ?? '', 0),
    row(project?.contractID ?? '', 8),
  ]
  store.setWaybills({ value: { data: [...deletedRows, ...rows] } })
  const shown = { entries: [{ cells: [project?.projectName, '10方/1车'], note: project?.contractNo }] }
  expect(await list.read()).toEqual(shown)
  expect(getBatchSizes()).toEqual([100, 1])

  store.setWaybills({ value: { data: rows } })
  expect(await list.read()).toEqual(shown)
  expect(getBatchSizes()).toHaveLength(2)
})
