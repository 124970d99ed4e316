import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import type { RoleGroupName } from '@/config/roles/roleGroups'
import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import type { Waybill } from '@/store/records/waybill'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroWaybillListComponents from './KroWaybillListComponents.vue'
import { waybillMark } from './waybillChecks'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
const opened = useTestStore()
const WAYBILLS = '/bills/api/v1/prd-task-detail'

afterEach(() => void vi.useRealTimers())

it.each<[RoleGroupName, Partial<Waybill>, string]>([
  ['customer', { checking: { ptdct_customer: 'ptdccs_normal' } }, '已对账'],
  ['customer', { checking: { ptdct_customer: 'ptdccs_abnormal' } }, '对账异常'],
  ['customer', { checking: { ptdct_customer: '', ptdct_sale: 'ptdccs_normal' }, signVolume: 9 }, '已完成'],
  ['sale', { checking: { ptdct_sale: 'ptdccs_normal' } }, '已对账'],
  ['scheduler', { checking: { ptdct_producer: 'ptdccs_normal' }, state: 'ptds_returning' }, '已对账'],
  ['scheduler', { checking: { ptdct_producer: 'ptdccs_normal' }, state: 'ptds_unloading' }, '施工中'],
  ['driver', { signVolume: 9 }, '异常签收'],
  ['driver', { signVolume: 10 }, '已完成'],
  ['driver', { totalVolume: undefined }, '已完成'],
])('role %s sees a waybill with %o as %s', (roleGroup, fields, label) => {
  const waybill = { state: 'ptds_completed', totalVolume: 10, ...fields } as Waybill
  expect(waybillMark(waybill, roleGroup).label).toBe(label)
})

describe('the waybills of an order', () => {
  async function show(state: 'pts_opening' | 'pts_completed', change: (waybills: Waybill[]) => void = () => undefined) {
    await signInAs('scheduler', server)
    const order = server.world.orders.rows.find(
      (one) => one.state === state && server.world.waybills.rows.some(({ taskID }) => taskID === one.taskID),
    )
    if (!order) throw new Error(`no order in ${state}`)
    change(server.world.waybills.rows.filter(({ taskID }) => taskID === order.taskID))
    useOrderStore().setOrderOID(order)
    const list = mount(KroWaybillListComponents, { props: { orderInfo: order as Order } })
    const rows = () => list.findAll('.row').map((row) => row.text())
    return { list, rows }
  }
  /** Each load sends two requests. */
  const requestCount = () => server.requests().filter(({ path }) => path === WAYBILLS.slice('/bills'.length)).length

  it("reload together with the order's volumes while it is in progress, and load only once for a completed order", async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const inProgress = await show('pts_opening')
    await vi.waitFor(() => expect(inProgress.rows()).not.toEqual([]))
    expect(requestCount()).toBe(2)
    const orders = useOrderStore()
    const { data } = await orders.fetchOrderByOID({ id: orders.getOrderOID })
    server.world.orders.rows.forEach((order) => (order.statisticsCa = (data.statisticsCa ?? 0) + 12))
    vi.advanceTimersByTime(10_000)
    await vi.waitFor(() => expect(requestCount()).toBe(4))
    await vi.waitFor(() => expect(orders.getOrderInfo?.statisticsCa).toBe((data.statisticsCa ?? 0) + 12))
    inProgress.list.unmount()

    const completed = await show('pts_completed')
    await vi.waitFor(() => expect(completed.rows()).not.toEqual([]))
    vi.advanceTimersByTime(30_000)
    expect(requestCount()).toBe(2)
    completed.list.unmount()
  })

  it('show the minutes until arrival if there are fewer than 1000', async () => {
    const minutes = [999, 1000]
    const { list } = await show('pts_opening', (waybills) =>
      waybills.forEach((waybill, index) => {
        const estimatedArrivalTime = minutes[index]
        Object.assign(waybill, { state: 'ptds_delivering', taskDetailCompute: { estimatedArrivalTime } })
      }),
    )
    await expect.poll(() => list.findAll('.row em').map((minutesLeft) => minutesLeft.text())).toEqual(['999'])
    list.unmount()
  })

  it('are hidden after cancellation, until the user shows them', async () => {
    const { list, rows } = await show('pts_completed', (waybills) =>
      waybills.forEach((waybill) => (waybill.state = 'ptds_cancelled')),
    )
    await expect.poll(() => list.text()).toContain('没有货单信息！')
    await list.get('input').setValue(true)
    expect(rows()[0]).toContain('已取消')
    expect(localStorage.getItem('isShowInvalid')).toBe('true')

    await list.get('.row').trigger('click')
    expect(opened).toEqual(['waybillinfo'])
    list.unmount()
  })

  it('show an error instead of an empty list if they fail to load, and reload by themselves only if there was no response', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    // Requests that read data are repeated once.
    server.fail({ path: WAYBILLS, lost: true, times: 2 })
    server.fail({ path: WAYBILLS, message: 'access denied', times: 1 })
    const { list, rows } = await show('pts_completed')
    await vi.waitFor(() => expect(list.text()).toContain('信息加载失败'))
    vi.advanceTimersByTime(30_000)
    await flushPromises()
    expect(requestCount()).toBe(1)

    await list
      .findAll('button')
      .find((button) => button.text() === '重试')
      ?.trigger('click')
    await vi.waitFor(() => expect(requestCount()).toBe(3))
    window.dispatchEvent(new Event('online'))
    await vi.waitFor(() => expect(rows()).not.toEqual([]))
    list.unmount()
  })
})
