import dayjs from 'dayjs'
import { expect, it } from 'vitest'
import { useTestStore } from '@/testing/testStore'
import { emptySearch, type SavedOption } from '@/store/searchData'
import { monthText, orderQuery, showNewOrders, totalText } from './orderList'

useTestStore()

const search = (state: SavedOption[] = []) => ({
  keyword: '',
  filter: { ...emptySearch('pourWay', 'arrangeTime').filter, state },
})

it('hides cancelled orders unless the user searches or filters for them', () => {
  const stateOf = (choice?: SavedOption[]) => orderQuery(search(choice), undefined).filter?.state
  expect(stateOf()).toHaveLength(7)
  expect(stateOf()).not.toContain('pts_cancelled')
  expect(stateOf([{ name: '已取消', value: 'pts_cancelled' }])).toEqual(['pts_cancelled'])
  const searchByNumber = (choice?: SavedOption[]) =>
    orderQuery({ ...search(choice), keyword: '260520-0054' }, undefined).filter?.state
  expect(searchByNumber()).toContain('pts_cancelled')
  expect(searchByNumber([{ name: '待审核', value: 'pts_signing' }])).toEqual(['pts_signing'])
})

it("summarizes a project's month and the matching orders in one line each, and leaves out missing values", () => {
  const values = { 'delivery-count': 12, 'cubic-amount': 118.6 }
  expect(monthText({ name: '', start: '', values })).toBe('本月发12车119方，签方')
  expect(monthText(undefined)).toBe('本月发0车0方，签0方')

  const today = { ...search(), filter: { ...search().filter, arrangeTime: [{ name: '今天', value: 'today' }] } }
  expect([totalText(search(), 3, '40.0'), totalText(today, 1, 0)]).toEqual([
    '总计3单，计划40.0方',
    '今天总计1单，计划0方',
  ])
})

it('a new order clears only the keyword and the filters that would hide it', () => {
  const tasks = ['底板', '墙柱'].map((constructionSite) => ({ constructionSite, pourWay: 'ptpw_pumping' }))
  const orders = { tasks, etCustomerBegin: dayjs().add(1, 'day').hour(6).format() }
  const choose = (state: string, pourWay: string, name: string) => ({
    state: [{ name: state, value: state }],
    pourWay: [{ name: pourWay, value: pourWay }],
    arrangeTime: [{ name }],
  })
  const shown = { keyword: '湖滨', filter: choose('pts_signing', 'ptpw_pumping', '明天') }
  expect(showNewOrders(shown, orders, '湖滨花园')).toEqual(shown)
  const hidden = { keyword: '底板', filter: choose('pts_completed', 'ptpw_self_dump', '今天') }
  expect(showNewOrders(hidden, orders, '湖滨花园')).toEqual(emptySearch('state', 'pourWay', 'arrangeTime'))
})
