import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { emptySearch } from '@/store/searchData'
import { signInAs, useTestStore } from '@/testing/testStore'
import { PIPE_ORDERS, PIPE_SCHEDULE, PUMP_ORDERS, pumpSchedule } from './siteOrders'

const server = useLocalServer()
useTestStore()

const order = (id: string, fields: Partial<Order>): Partial<Order> => ({
  taskID: id,
  constructionSite: `${id} slab`,
  tid: 'plant0001',
  state: 'pts_progressing',
  pourWay: 'ptpw_pumping',
  ...fields,
})
/** Each order's ID says what is special about it. For `own`, the customer brings the pump. */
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

const notAssigned = [{ name: '安排中', value: 'prdpss_scheduling' }]
const assigned = [{ name: '已安排', value: 'prdpss_scheduled' }]

it.each([
  ['orders that need pumps of the plant', pumpSchedule(false), [], 'truck fixed untouched planned'],
  [
    'orders that need pumps of the plant or of the customer',
    pumpSchedule(true),
    [],
    'truck fixed untouched own planned',
  ],
  ['orders to which pumps have not been assigned', pumpSchedule(false), notAssigned, 'fixed untouched planned'],
  ['orders to which pumps have been assigned', pumpSchedule(false), assigned, 'truck'],
  ['all pumped orders except cancelled ones', PUMP_ORDERS, [], 'truck fixed untouched own planned unplanned done'],
  ['orders that need pipes', PIPE_SCHEDULE, [], 'fixed untouched'],
  ['orders to which pipemen have not been assigned', PIPE_SCHEDULE, notAssigned, 'fixed untouched'],
  ['orders in progress to which pipemen have been or are being assigned', PIPE_ORDERS, [], 'fixed'],
])('filters orders, and finds one of them by its construction site: %s', async (_, kind, state, expected) => {
  await signInAs('pump', server)
  server.world.orders.clear()
  for (const row of orders) server.world.orders.add(row as (typeof server.world.orders.rows)[number])
  const ids = async (keyword: string) => {
    const search = { keyword, filter: { ...emptySearch('state', 'arrangeTime').filter, state } }
    const { data } = await useOrderStore().fetchOrdersForRefresh({ data: kind.query(search) })
    return data.map(({ taskID }) => taskID).join(' ')
  }
  expect(await ids('')).toBe(expected)
  const [first] = expected.split(' ')
  expect(await ids(`${first} slab`)).toBe(first)
})
