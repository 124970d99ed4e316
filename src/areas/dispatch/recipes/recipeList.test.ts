import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useOrderStore } from '@/store/modules/order'
import type { OrderState } from '@/store/records/order'
import { signInAs, useTestStore } from '@/testing/testStore'
import { recipeQuery } from './recipeList'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

it.each([
  ['', ['stopped', 'enabled', 'waiting']],
  ['待配比', ['waiting']],
  ['已启用', ['enabled']],
  ['停用中', ['stopped']],
  ['待配比 停用中', ['stopped', 'waiting']],
  ['全部', ['stopped', 'enabled', 'waiting']],
])('lists orders by the state of their mix design, latest first: "%s"', async (optionNames, expected) => {
  const { orders } = server.world
  const [sample] = orders.rows
  if (!sample) throw new Error('no orders')
  orders.clear()
  const add = (taskID: string, state: OrderState, day: number, recipeState?: string) =>
    orders.add({
      ...sample,
      taskID,
      state,
      arrangeTime: `2024-05-${day}T08:00:00+08:00`,
      prdTaskProportion: recipeState ? [{ type: 'ptp_concrete_production', state: recipeState }] : [],
    })
  add('waiting', 'pts_proportioning', 21)
  add('enabled', 'pts_opening', 22, 'ptps_enabled')
  add('stopped', 'pts_progressing', 23, 'ptps_disabled')
  add('done', 'pts_completed', 24, 'ptps_enabled')

  await signInAs('lab', server)
  const state = optionNames.split(' ').flatMap((name) => (name ? { name } : []))
  const { data } = await useOrderStore().fetchOrdersForRefresh({
    data: recipeQuery({ keyword: '', filter: { state, arrangeTime: [] } }),
  })
  expect(data.map(({ taskID }) => taskID)).toEqual(expected)
})
