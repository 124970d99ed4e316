import { expect, it } from 'vitest'
import type { OrderScheduleSearch } from '@/store/modules/order'
import type { Waybill } from '@/store/records/waybill'
import { filterOf, HAS_WAYBILLS, noFilter, searchOf, sortTitles, type BoardFilter } from './boardFilter'
import { arrangeBoard, boardQuery, type BoardOrder } from './boardOrders'

const waybill = {} as Waybill
const order = (taskID: string, fields: Partial<BoardOrder>) =>
  ({ taskID, state: 'pts_opening', pourWay: 'ptpw_self_dump', waybills: [], ...fields }) as BoardOrder

const orders = [
  order('tipped', { reportCa: 100, statisticsCa: 90, waybills: [waybill] }),
  order('fixed', { pourWay: 'ptpw_pumping', reportCa: 60, waybills: [waybill, waybill] }),
  order('car', { pourWay: 'ptpw_pumping', truckMountedPumpCount: 1, reportCa: 40, statisticsCa: 40 }),
  order('paused', { pourWay: 'ptpw_pumping', state: 'pts_suspending', reportCa: 80 }),
]

const searchWith = (filter: Partial<BoardFilter>) => searchOf({ ...noFilter(), ...filter })

it.each<[string, OrderScheduleSearch, string[]]>([
  ['as sorted by the server', searchWith({ sort: '订单号' }), ['tipped', 'fixed', 'car', 'paused']],
  ['pumped orders first', searchWith({ sort: '泵送优先' }), ['car', 'fixed', 'paused', 'tipped']],
  ['largest remaining volume first', searchWith({ sort: '待发方量' }), ['paused', 'fixed', 'tipped', 'car']],
  ['most trucks first', searchWith({ sort: '车辆数' }), ['fixed', 'tipped', 'car', 'paused']],
  ['only orders with waybills', searchWith({ state: [HAS_WAYBILLS] }), ['tipped', 'fixed']],
  [
    'only paused orders that are pumped',
    searchWith({ state: ['pts_suspending'], pourWay: ['ptpw_pumping'] }),
    ['paused'],
  ],
])('filters and sorts the orders: %s', (_, search, expected) => {
  expect(arrangeBoard(orders, search).map(({ taskID }) => taskID)).toEqual(expected)
})

it('requests the running orders, newest first, unless another state or sort order is selected', () => {
  expect(boardQuery(searchWith({ state: [HAS_WAYBILLS] }))).toEqual({
    sort: '-createTime',
    skip: 0,
    limit: 0,
    filter: { state: ['pts_opening', 'pts_suspending'] },
  })
  const search = searchWith({ keyword: '花园', sort: '运距', state: ['pts_opening'], pourWay: ['ptpw_pumping'] })
  expect(boardQuery(search)).toMatchObject({ keyword: '花园', sort: '-distance', filter: { state: ['pts_opening'] } })
})

it('restores the filter from a saved search', () => {
  for (const sort of ['', ...sortTitles]) {
    const filter = { keyword: '3#', state: ['pts_opening', HAS_WAYBILLS], pourWay: ['ptpw_pumping'], sort }
    expect(filterOf(searchOf(filter))).toEqual(filter)
  }
})
