import { mount } from '@vue/test-utils'
import { describe, expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import type { RouteName } from '@/config/routeNames'
import type { Order, OrderState } from '@/store/records/order'
import { useEdition } from '@/testing/edition'
import { signInAs, useTestStore } from '@/testing/testStore'
import { hasScrollPosition } from '@/util/scrollPosition'
import KroCompOrderList from './KroCompOrderList.vue'
import { orderCard } from './orderCard'

const server = useLocalServer()
const opened = useTestStore()

const order = {
  taskID: 'a',
  taskNo: '20211019000123',
  projectName: '一期',
  constructionSite: '底板',
  state: 'pts_signing',
  estimatedVolume: 10,
  ecaSalesman: 20,
  scheduledCa: 30,
  signVolume: 40,
  estimatedTime: '2021-10-19T06:00:00+08:00',
  etCustomerEnd: '2021-10-19T12:00:00+08:00',
  etSalesmanBegin: '2021-10-19T12:00:00+08:00',
  etSalesmanEnd: '2021-10-19T18:00:00+08:00',
  arrangeTime: '2021-10-19T12:30:00+08:00',
  openingTime: '2021-10-19T13:00:00+08:00',
  closeTime: '2021-10-19T17:00:00+08:00',
  updateTime: '2021-10-19T17:30:00+08:00',
} as Order

describe('an order card', () => {
  const booked = ['10方', '2021-10-19 上午']
  const opening = ['30方', '2021-10-19 13:00']
  const arranged = ['30方', '2021-10-19 12:30']
  it.each<[OrderState, toPlant: string[], toCustomer: string[]]>([
    ['pts_signing', booked, booked],
    ['pts_arranging', ['20方', '2021-10-19 下午'], booked],
    ['pts_proportioning', arranged, booked],
    ['pts_progressing', arranged, booked],
    ['pts_opening', opening, opening],
    ['pts_suspending', opening, opening],
    ['pts_completed', ['40方', '2021-10-19 17:00'], ['40方', '2021-10-19 17:00']],
    ['pts_cancelled', ['40方', '2021-10-19 17:30'], ['40方', '2021-10-19 17:30']],
  ])('shows the relevant volume and time in state %s', (state, toPlant, toCustomer) => {
    const shown = (isCustomer: boolean) => orderCard({ ...order, state }, undefined, isCustomer).arrangeTime
    expect([shown(false), shown(true)]).toEqual([toPlant, toCustomer])
  })

  it('leaves out unknown values', () => {
    const bare = { ...order, estimatedVolume: undefined, etCustomerEnd: undefined }
    expect(orderCard(bare, undefined, false).arrangeTime).toEqual(['', ''])
  })

  const enabled = { type: 'ptp_concrete_production', state: 'ptps_enabled' }
  it.each<[RouteName, Partial<Order>, text: string, color: string]>([
    ['pumpschedule', {}, '安排中', 'color_order_scheduling'],
    ['pipeschedule', { pipeScheduledState: 'prdpss_scheduled' }, '已安排', 'color_order_scheduled'],
    ['proportionschedule', { state: 'pts_proportioning', prdTaskProportion: [enabled] }, '待配比', '#ff8d1a'],
    ['proportionschedule', { state: 'pts_opening', prdTaskProportion: [enabled] }, '已启用', '#2a82e4'],
    [
      'proportionschedule',
      {
        prdTaskProportion: [
          { ...enabled, type: 'ptp_mortar' },
          { ...enabled, state: 'ptps_disabled' },
        ],
      },
      '停用中',
      '#d43030',
    ],
    ['orderlist', {}, '待审核', 'color_order_status_new'],
    // An unknown state has no color. `kro-pill` is the shape of all states.
    ['orderlist', { state: '' as OrderState }, '其他', 'kro-pill'],
  ])('shows the state that matters on the screen %s for %o', (route, fields, text, color) => {
    opened.push(route)
    const card = mount(KroCompOrderList, { props: { orders: [{ ...order, ...fields }] } })
    const status = card.get('strong')
    expect(status.text()).toBe(text)
    expect(`${status.classes()} ${status.attributes('style') ?? ''}`).toContain(color)
  })
})

it('opens a tapped order, and offers customers in the edition Test to rate a completed one', async () => {
  const orders = [{ ...order, state: 'pts_completed' as const }, order]
  await signInAs('customer', server)
  expect(mount(KroCompOrderList, { props: { orders } }).text()).not.toContain('未评价')

  useEdition('Test')
  const list = mount(KroCompOrderList, { props: { orders } })
  await list.get('.rating').trigger('click')
  expect(opened).toEqual(['commentorder'])
  expect(hasScrollPosition()).toBe(true)
  expect(list.emitted('onGo2Info')).toBeUndefined()

  await list.findAll('article')[1]?.trigger('click')
  expect(list.emitted('onGo2Info')).toEqual([[order]])
})
