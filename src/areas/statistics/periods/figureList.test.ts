import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useStatiswaybillStore } from '@/store/modules/statiswaybill'
import { signInAs, useShell } from '@/testing/shell'
import { figureKinds } from './figureKinds'
import { figureList } from './figureList'

const server = useLocalServer()
useShell()

const row = (objectID: string, volume: number) => ({
  name: '',
  start: '',
  objectID,
  values: { 'cubic-amount': volume, 'delivery-count': volume && 1 },
})

it('requests each name once, in batches that keep the URLs short, and lists every contract once', async () => {
  await signInAs('senior', server)
  const asked = () => server.requests().map(({ query }) => (query.filter as { contractID: string[] }).contractID.length)
  const [one, other] = server.world.projects.rows
  const store = useStatiswaybillStore()
  const list = figureList(figureKinds().deliveries, 'project')

  store.setWaybills({ value: { data: [] } })
  expect(await list.read()).toEqual({ entries: [] })
  expect(asked()).toEqual([])

  const gone = Array.from({ length: 99 }, (_, at) => row(`gone ${at}`, 50))
  const known = [row(one?.contractID ?? '', 9.5), row(other?.contractID ?? '', 0), row(one?.contractID ?? '', 8)]
  store.setWaybills({ value: { data: [...gone, ...known] } })
  const shown = { entries: [{ cells: [one?.projectName, '10方/1车'], note: one?.contractNo }] }
  expect(await list.read()).toEqual(shown)
  expect(asked()).toEqual([100, 1])

  store.setWaybills({ value: { data: known } })
  expect(await list.read()).toEqual(shown)
  expect(asked()).toHaveLength(2)
})
