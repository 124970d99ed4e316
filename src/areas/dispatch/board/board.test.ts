import { expect, it } from 'vitest'
import type { OrderScheduleSearch } from '@/store/modules/order'
import type { Waybill } from '@/store/records/waybill'
import { filterOf, HAS_TRUCKS, noFilter, searchOf, sortTitles, type BoardFilter } from './boardFilter'
import { arrangeBoard, boardQuery, type BoardOrder } from './boardOrders'

const truck = {} as Waybill
const order = (taskID: string, fields: Partial<BoardOrder>) =>
  ({ taskID, state: 'pts_opening', pourWay: 'ptpw_self_dump', waybills: [], ...fields }) as BoardOrder

const orders = [
  order('tipped', { reportCa: 100, statisticsCa: 90, waybills: [truck] }),
  order('fixed', { pourWay: 'ptpw_pumping', reportCa: 60, waybills: [truck, truck] }),
  order('car', { pourWay: 'ptpw_pumping', truckMountedPumpCount: 1, reportCa: 40, statisticsCa: 40 }),
  order('paused', { pourWay: 'ptpw_pumping', state: 'pts_suspending', reportCa: 80 }),
]

const chosen = (choice: Partial<BoardFilter>) => searchOf({ ...noFilter(), ...choice })

it.each<[string, OrderScheduleSearch, string[]]>([
  ['as the server sorted them', chosen({ sort: '订单号' }), ['tipped', 'fixed', 'car', 'paused']],
  ['pumps first', chosen({ sort: '泵送优先' }), ['car', 'fixed', 'paused', 'tipped']],
  ['most to send first', chosen({ sort: '待发方量' }), ['paused', 'fixed', 'tipped', 'car']],
  ['most trucks first', chosen({ sort: '车辆数' }), ['fixed', 'tipped', 'car', 'paused']],
  ['with trucks', chosen({ state: [HAS_TRUCKS] }), ['tipped', 'fixed']],
  ['paused and pumped', chosen({ state: ['pts_suspending'], pourWay: ['ptpw_pumping'] }), ['paused']],
])('filters and sorts the orders: %s', (_, search, expected) => {
  expect(arrangeBoard(orders, search).map(({ taskID }) => taskID)).toEqual(expected)
})

it('requests the running orders, newest first, unless the search says otherwise', () => {
  expect(boardQuery(chosen({ state: [HAS_TRUCKS] }))).toEqual({
    sort: '-createTime',
    skip: 0,
    limit: 0,
    filter: { state: ['pts_opening', 'pts_suspending'] },
  })
  const search = chosen({ keyword: '花园', sort: '运距', state: ['pts_opening'], pourWay: ['ptpw_pumping'] })
  expect(boardQuery(search)).toMatchObject({ keyword: '花园', sort: '-distance', filter: { state: ['pts_opening'] } })
})

it('restores the filter from a saved search', () => {
  for (const sort of ['', ...sortTitles]) {
    const choice = { keyword: '3#', state: ['pts_opening', HAS_TRUCKS], pourWay: ['ptpw_pumping'], sort }
    expect(filterOf(searchOf(choice))).toEqual(choice)
  }
})
