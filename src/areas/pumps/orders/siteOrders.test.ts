import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { emptySearch } from '@/store/searchData'
import { signInAs, useShell } from '@/testing/shell'
import { PIPE_ORDERS, PIPE_SCHEDULE, PUMP_ORDERS, pumpSchedule } from './siteOrders'

const server = useLocalServer()
useShell()

const order = (id: string, more: Partial<Order>): Partial<Order> => ({
  taskID: id,
  constructionSite: `${id} slab`,
  tid: 'plant0001',
  state: 'pts_progressing',
  pourWay: 'ptpw_pumping',
  ...more,
})
/** Each order's ID says what is special about it. */
const orders = [
  order('truck', { carQuantity: 1, pumpScheduledState: 'prdpss_scheduled' }),
  order('fixed', { fixedQuantity: 1, pipeScheduledState: 'prdpss_scheduling' }),
  order('untouched', { fixedQuantity: 2 }),
  order('own', {}),
  order('planned', { state: 'pts_arranging', carQuantity: 1 }),
  order('unplanned', { state: 'pts_arranging', carQuantity: 1, unScheduled: 1 }),
  order('done', { state: 'pts_completed', fixedQuantity: 1, pipeScheduledState: 'prdpss_scheduled' }),
  order('cancelled', { state: 'pts_cancelled', carQuantity: 1 }),
  order('crane', { pourWay: 'ptpw_tower_crane' }),
]

const arranging = [{ name: '安排中', value: 'prdpss_scheduling' }]
const arranged = [{ name: '已安排', value: 'prdpss_scheduled' }]

it.each([
  ['the pump office', pumpSchedule(false), [], 'truck fixed untouched planned'],
  ['a pump office that arranges own pumps', pumpSchedule(true), [], 'truck fixed untouched own planned'],
  ['the pump office before it has arranged', pumpSchedule(false), arranging, 'fixed untouched planned'],
  ['the pump office afterwards', pumpSchedule(false), arranged, 'truck'],
  ['all pumped orders', PUMP_ORDERS, [], 'truck fixed untouched own planned unplanned done'],
  ['the pipe office', PIPE_SCHEDULE, [], 'fixed untouched'],
  ['the pipe office before it has arranged', PIPE_SCHEDULE, arranging, 'fixed untouched'],
  ['all orders with pipes', PIPE_ORDERS, [], 'fixed'],
])('filters orders, and finds one of them by its construction site: %s', async (_, kind, state, found) => {
  await signInAs('pump', server)
  server.world.orders.clear()
  for (const row of orders) server.world.orders.add(row as (typeof server.world.orders.rows)[number])
  const ids = async (keyword: string) => {
    const search = { keyword, filter: { ...emptySearch('state', 'arrangeTime').filter, state } }
    const { data } = await useOrderStore().fetchOrdersForRefresh({ data: kind.query(search) })
    return data.map(({ taskID }) => taskID).join(' ')
  }
  expect(await ids('')).toBe(found)
  const [first] = found.split(' ')
  expect(await ids(`${first} slab`)).toBe(first)
})
