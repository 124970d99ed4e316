import { flushPromises, mount } from '@vue/test-utils'
import { describe, expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { OrderTables } from '@/config/vocabulary/orders'
import { useAppStore } from '@/store/modules/app'
import type { Feature } from '@/store/records/concrete'
import { useOrderStore } from '@/store/modules/order'
import type { Order, OrderState } from '@/store/records/order'
import { signInAs, useTestStore } from '@/testing/testStore'
import { FeatureFormatter } from './featureFormatter'
import KroCompOrderInfo from './KroCompOrderInfo.vue'
import { changeDataFormat, type OrderFieldKey } from './orderFields'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

const order: Partial<Order> = {
  taskID: 'a',
  state: 'pts_signing',
  estimatedVolume: 100,
  targetVolume: 30,
  ecaSalesman: 90,
  ecphSalesman: 60,
  scheduledCa: 119.6,
  scheduledEcph: 60,
}
const format = (fields: Partial<Order>, isCustomer = false) => changeDataFormat({ ...order, ...fields }, [], isCustomer)

describe('the fields of an order', () => {
  const booking = ['etCustomer', 'estimatedVolume', 'targetVolume'] as const
  const approval = ['etSalesman', 'ecaSalesman', 'ecphSalesman', 'etScheduler'] as const
  const arrangement = ['arrangeTime', 'scheduledCa', 'scheduledEcph', 'workDuration'] as const
  const supply = ['scheduledCa', 'scheduledEcph', 'openingTime', 'amount'] as const
  it.each<[OrderState, toPlant: OrderFieldKey[], toCustomer: OrderFieldKey[]]>([
    ['pts_signing', [...booking, 'workDuration'], [...booking, 'workDuration']],
    ['pts_arranging', [...booking, ...approval, 'workDuration'], [...booking, 'workDuration']],
    ['pts_progressing', [...booking, ...approval, ...arrangement], [...booking, 'workDuration']],
    ['pts_opening', [...supply, 'predictedCloseTime'], [...booking, ...supply, 'predictedCloseTime']],
    ['pts_suspending', [...supply], [...booking, ...supply]],
    ['pts_completed', [...supply, 'doneTime'], [...supply, 'doneTime']],
    ['pts_cancelled', [...supply, 'terminatedTime'], [...supply, 'terminatedTime']],
  ])("depend on the state %s and on the user's role", (state, toPlant, toCustomer) => {
    const all = new Set<string>([...booking, ...approval, ...arrangement, ...supply])
    all.add('predictedCloseTime').add('doneTime').add('terminatedTime')
    const shown = (isCustomer: boolean) =>
      Object.entries(format({ state }, isCustomer) ?? {}).flatMap(([key, value]) =>
        all.has(key) && value != null ? key : [],
      )
    expect(shown(false).sort()).toEqual([...toPlant].sort())
    expect(shown(true).sort()).toEqual([...toCustomer].sort())
  })

  it.each<[OrderFieldKey, Partial<Order>, unknown]>([
    ['workDuration', {}, '3小时20分钟'],
    ['workDuration', { targetVolume: 0 }, ''],
    ['workDuration', { estimatedVolume: undefined }, ''],
    ['workDuration', { state: 'pts_arranging' }, '1小时30分钟'],
    // 60 minutes are not carried over into the hours.
    ['workDuration', { state: 'pts_progressing' }, '1小时60分钟'],
    ['estimatedVolume', {}, '100方'],
    ['estimatedVolume', { estimatedVolume: 0 }, 0],
    ['estimatedVolume', { estimatedVolume: undefined }, undefined],
    ['slump', { slump: 180, slumpDeviation: 20 }, '180 ± 20'],
    ['slump', { slump: 180, slumpDeviation: 0 }, '180'],
    ['slump', { slump: 0, slumpDeviation: 20 }, undefined],
    ['fixedPumpCount', { pourWay: 'ptpw_pumping', prdTaskPump: [{ type: 'ptpt_car', quantity: 2 }] }, '0台'],
    ['truckMountedPumpCount', { pourWay: 'ptpw_pumping', prdTaskPump: [{ type: 'ptpt_car', quantity: 2 }] }, '2台'],
    ['truckMountedPumpCount', { pourWay: 'ptpw_self_dump' }, undefined],
    ['amount', { state: 'pts_opening', statisticsCa: 12, reportCa: 96, mixerSent: 1 }, '12方/96方, 已发1车'],
    ['technicalFeature', { prdTaskCharacteristic: [] }, ''],
    // While the features are still loading.
    ['technicalFeature', { prdTaskCharacteristic: [{ characteristicID: 'x' }] }, '–'],
  ])('show %s of an order with %o as "%s"', (key, fields, text) => expect(format(fields)?.[key]).toBe(text))

  it('are undefined without an order', () => {
    expect(changeDataFormat(null, [], false)).toBeUndefined()
    expect(format({ taskID: '' })).toBeUndefined()
    expect(format({ state: undefined })).toMatchObject({ stateCN: '', createTime: '' })
  })
})

it('converts features into text, and back into the request format', () => {
  const feature = (featureID: string, name: string, unit: string): Feature => ({ featureID, name, unit, state: '' })
  const features = [
    feature('1', '早强', '天'),
    feature('2', '膨胀剂', '百分比'),
    feature('3', '纤维', '千克/立方米'),
    feature('4', '抗渗', '级'),
    feature('5', '细石', ''),
  ]
  const chosen = [
    { characteristicID: '2', numberCubic: 8 },
    { characteristicID: '1', numberCubic: 7, data2: '80' },
    { characteristicID: '9', numberCubic: 1 },
    { characteristicID: '3', numberCubic: 1.5 },
    { characteristicID: '4', numberCubic: 6 },
    { characteristicID: '5', numberCubic: 0 },
  ]
  expect(FeatureFormatter.getFeatureShowString(features, chosen)).toBe(
    '膨胀剂8%,早强7天到达80%,纤维1.5千克/立方米,细石',
  )
  const discontinued = chosen.filter(({ characteristicID }) => characteristicID === '9')
  expect(FeatureFormatter.getFeatureShowString(features, discontinued)).toBe('–')
  const values = FeatureFormatter.getFeaturesSelectValueInfo(features, chosen)
  expect(FeatureFormatter.getFeaturesValue(features, ['早强', '没有', '细石'], values)).toEqual([
    { characteristicID: '1', numberCubic: 7, data2: '80', price: 0 },
    { characteristicID: '5', numberCubic: 0, data2: 0, price: 0 },
  ])
})

describe('the details of an order', () => {
  async function show(state: OrderState) {
    await signInAs('scheduler', server)
    const shownOrder = server.world.orders.rows.find((one) => one.state === state)
    if (!shownOrder) throw new Error(`no order in ${state}`)
    useOrderStore().setOrderOID(shownOrder)
    const card = mount(KroCompOrderInfo, { props: { orderInfo: shownOrder } })
    await flushPromises()
    return { card, shownOrder }
  }
  const linesTitle = OrderTables.COMP_ORDER_INFO_TITLES.rmcplants

  it('show the mixing lines once they have loaded, and do not load them again', async () => {
    const path = '/base/api/v1/rmcplants'
    server.fail({ path, message: 'access denied', times: 1 })
    const { card, shownOrder } = await show('pts_opening')
    await expect.poll(() => useAppStore().snackbar.text).toBe('access denied')
    expect(card.text()).not.toContain(linesTitle)

    await card.setProps({ orderInfo: { ...shownOrder } })
    await expect.poll(() => card.text()).toContain(`${linesTitle}:1,2`)
    await card.setProps({ orderInfo: { ...shownOrder, state: 'pts_completed' } })
    await flushPromises()
    expect(card.text()).toContain(`${linesTitle}:1,2`)
    expect(server.requests().filter((one) => path.endsWith(one.path))).toHaveLength(2)
    card.unmount()
  })

  it('show the pouring method even if the list of methods was not loaded at sign-in', async () => {
    const { card } = await show('pts_opening')
    await expect.poll(() => card.text()).toMatch(/浇筑方式:(泵送|塔吊|自卸)/)
    card.unmount()
  })

  it('show why the supply was paused, and expand to all fields', async () => {
    const { card, shownOrder } = await show('pts_suspending')
    expect(card.get('header').text()).toContain('暂停原因 : 工地停工')
    await card.setProps({ orderInfo: { ...shownOrder, scheduledCa: 0 } })
    expect(card.text()).toContain(`${OrderTables.COMP_ORDER_INFO_TITLES.scheduledCa}:0`)
    await card.get('.kro-link').trigger('click')
    expect(card.text()).toContain('坍落度:180 ± 20')

    await card.setProps({ orderInfo: { ...shownOrder, prdTaskSuspend: [] } })
    expect(card.get('header').text()).toContain('暂停原因 : 未填写')
    expect(card.text()).toContain('坍落度')
    card.unmount()
  })
})
