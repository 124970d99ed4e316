import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useForm } from '@/common/form/useForm'
import type { Order } from '@/store/records/order'
import { signInAs, useShell } from '@/testing/shell'
import { usePlantChoice } from './usePlantChoice'

const server = useLocalServer()
useShell()

it('begins with the plants of the order, and leaves alone what was chosen before they were known', async () => {
  await signInAs('scheduler', server)
  const [first = '', second = ''] = server.world.plants.rows.map(({ mixerID }) => mixerID)
  const order = { prdTaskMixer: [{ mixerID: second }, { mixerID: 'gone' }] } as Order

  const { values, update } = useForm({ rmcplants: [] as string[] }, () => ({}))
  const { offerPlants } = usePlantChoice(update)
  await offerPlants(order)
  expect(values.rmcplants).toEqual([second])

  const answer = offerPlants(order)
  values.rmcplants = [first]
  await answer
  expect(values.rmcplants).toEqual([first])
})
