import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { useAppStore } from '@/store/modules/app'
import { useWaybillStore } from '@/store/modules/waybill'
import type { Order, OrderPumpDetail } from '@/store/records/order'
import type { Waybill } from '@/store/records/waybill'
import { usePhone } from '@/testing/phone'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroCompWaybillUnloading from './KroCompWaybillUnloading.vue'
import { preselect, pumpChoices, unloadingBody } from './unloadingChoices'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

const pumpman = (sid: string, name: string) => ({ pumpmanUser: { sid, name } })
const pump = (sid: string, code: string, ...crew: ReturnType<typeof pumpman>[]): OrderPumpDetail => ({
  sid: `work ${sid}`,
  type: 'ptpt_car',
  pumpCar: { sid, code },
  prdPumpTask: { sid: `task ${sid}`, prdPumpTaskPumpman: crew },
})

describe('the list of pumps', () => {
  const pumps = pumpChoices({
    prdTaskPumpDetail: [
      pump('a', 'B01', pumpman('1', '王伟'), pumpman('2', '王伟')),
      { sid: 'none', type: 'ptpt_fixed' },
      pump('', ''),
      pump('b', 'B02'),
    ],
  })

  it('starts with "to be decided", and is empty for an order without pumps', () => {
    expect(pumps.map(({ code, pumpmen }) => [code, pumpmen.length])).toEqual([
      ['待定', 1],
      ['B01', 3],
      ['B02', 1],
    ])
    const unassigned = pumpChoices({ prdTaskPumpDetail: [pump('', '')] })
    expect(unloadingBody(unassigned, preselect(unassigned))).toEqual({ pumpCarID: '', pumpmanID: '' })
    expect(pumpChoices({ prdTaskPumpDetail: [] })).toEqual([])
    expect(unloadingBody([], preselect([]))).toEqual({})
  })

  it.each([
    ['no pump', '', '', { pumpCarID: '', pumpmanID: '' }],
    ['a pump', 'B01', '', { pumpCarID: 'a', pumpmanID: '' }],
    ['a pump and its pumpman', 'B01', '王伟', { pumpCarID: 'a', pumpmanID: '1' }],
    ['a pump and the pumpman of another one', 'B02', '王伟', { pumpCarID: 'b' }],
    ['a pump of another order', 'B09', '', { pumpCarID: '', pumpmanID: '' }],
  ])('sends the preselected pump and pumpman (%s)', (_, carNo, name, body) => {
    expect(unloadingBody(pumps, preselect(pumps, carNo, name))).toEqual(body)
  })

  it('distinguishes pumpmen with the same name', () => {
    expect(unloadingBody(pumps, { pump: 1, pumpman: 2 })).toEqual({ pumpCarID: 'a', pumpmanID: '2' })
  })
})

describe('starting to unload', () => {
  let widget: VueWrapper
  afterEach(() => widget.unmount())

  async function openAndStart({ isPumped = true, mustScan = false, hasPumps = true } = {}) {
    await signInAs('driver', server)
    const { waybills, orders, configs } = server.world
    if (mustScan) configs.add({ code: 'app', key: 'app-waybill-action-unloading-must-scan-qrcode', value: true })
    const waybill = waybills.rows.find(
      ({ state, pourWay }) => state === 'ptds_delivering' && (pourWay === 'ptpw_pumping') === isPumped,
    )
    const order = orders.find(waybill?.taskID)
    if (!waybill || !order) throw new Error('no waybill is being delivered')
    const orderInfo = hasPumps ? order : { ...order, prdTaskPumpDetail: [] }
    widget = mount(KroCompWaybillUnloading, {
      props: {
        waybillInfo: waybill as Waybill,
        orderInfo: orderInfo as Order,
        isActionUnloading: false,
        onCallbackInitActionUnloadingFlag: () => widget.setProps({ isActionUnloading: false }),
      },
    })
    await expect.poll(() => server.requests().length).toBe(1)
    await flushPromises()
    await start()
    return { waybill, order }
  }
  async function start() {
    await widget.setProps({ isActionUnloading: true })
    await flushPromises()
  }

  const getVisibleDialogs = () =>
    [...document.querySelectorAll<HTMLElement>('[role=dialog]')].filter(({ style }) => style.display !== 'none')
  const getDialogTexts = () => getVisibleDialogs().map(({ textContent }) => textContent)
  async function tap(text: string) {
    // The first dialog has to load its code.
    const button = await vi.waitFor(() => {
      const buttons = getVisibleDialogs().flatMap((dialog) => [...dialog.querySelectorAll('button')])
      const matching = buttons
        .filter((one) => (one.getAttribute('aria-label') ?? one.textContent).includes(text))
        .at(-1)
      if (!matching) throw new Error(`no button ${text} in ${getDialogTexts()}`)
      return matching
    })
    button.click()
    await flushPromises()
  }
  const getSentBody = () => server.requests().find(({ path }) => path?.includes('/unloading/'))?.body

  it('requires confirmation if no pump is used', async () => {
    await openAndStart({ isPumped: false })
    await tap('否')
    expect(getSentBody()).toBeUndefined()
    await start()
    await tap('是')
    await expect.poll(() => widget.emitted('callbackSuccessActionUnloading')).toHaveLength(1)
    expect(getSentBody()).toEqual({})
    expect(useAppStore().snackbar.text).toBe('开始卸料')
    expect(useAppStore().getIsShowLoading).toBe(false)
  })

  it('sends the pump and the pumpman that the driver selects', async () => {
    const { waybill, order } = await openAndStart()
    const [first] = order.prdTaskPumpDetail ?? []
    await tap('手动选择')
    expect(getDialogTexts().join()).not.toContain('泵工')
    // Meanwhile, the screen shows the driver's next waybill.
    await widget.setProps({ waybillInfo: { ...waybill, taskDetailID: 'next' } as Waybill })
    await tap('待定')
    await tap(first?.pumpCar?.code ?? '')
    await tap('待定')
    const crewman = first?.prdPumpTask?.prdPumpTaskPumpman?.[0]?.pumpmanUser
    await tap(crewman?.name ?? '')
    await tap('确认')
    await expect.poll(() => waybill.state).toBe('ptds_unloading')
    expect(getSentBody()).toEqual({ pumpCarID: first?.pumpCar?.sid, pumpmanID: crewman?.sid })
  })

  it('sends no pump if the order has none, and can be repeated after an error', async () => {
    await openAndStart({ hasPumps: false })
    server.fail({ path: '/', method: 'PUT', message: 'access denied', times: 1 })
    await tap('手动选择')
    await tap('确认')
    await expect.poll(() => useAppStore().snackbar.text).toBe('没有权限')
    await flushPromises()
    expect(useAppStore().getIsShowLoading).toBe(false)
    expect(widget.emitted('callbackSuccessActionUnloading')).toBeUndefined()
    expect(widget.emitted('callbackFailActionUnloading')).toHaveLength(1)

    await start()
    await tap('手动选择')
    await tap('确认')
    await expect.poll(() => widget.emitted('callbackSuccessActionUnloading')).toHaveLength(1)
    expect(getSentBody()).toEqual({})
  })

  it.each([false, true])('closes the dialog if the truck has been recalled (already shown: %s)', async (isShown) => {
    const { waybill } = await openAndStart()
    await tap('手动选择')
    const show = () => useWaybillStore().setWaybillInfo({ data: { ...waybill } as Waybill })
    if (!isShown) show()
    waybill.state = 'ptds_returning'
    if (isShown) show()
    await tap('确认')
    await expect.poll(() => useAppStore().snackbar.text).toBe('状态已变更，请查看最新状态')
    await expect.poll(getVisibleDialogs).toEqual([])
  })

  it('finds the pump by its QR code, and offers another scan until that succeeds', async () => {
    const phone = usePhone({ scan: null })
    const { order } = await openAndStart({ mustScan: true })
    await expect.poll(() => getDialogTexts().join()).toContain('无效泵车')

    const assigned = order.prdTaskPumpDetail?.[0]?.pumpCar
    const other = server.world.cars.rows.find(({ species }) => species === 'scsp_mixer')
    for (const id of [assigned?.sid, other?.carID]) {
      server.world.qrCodes.add({
        quickResponseCodeID: `code ${id}`,
        relationResourceId: id ?? '',
        relationResourceType: 'sys_car',
      })
    }
    phone.state.scan = 'unknown'
    await tap('重新扫码')
    await expect.poll(() => getDialogTexts().join()).toContain('无效泵车')
    // Requests that read data are repeated once.
    server.fail({ path: pathOf('QRCODE_DISPATCH_URL'), lost: true, times: 2 })
    phone.state.scan = `code ${other?.carID}`
    await tap('重新扫码')
    await expect.poll(() => getDialogTexts().join()).toContain('网络异常')
    await tap('重新扫码')
    await expect.poll(() => getDialogTexts().join()).toContain(`${other?.code}不在派单范围`)

    phone.state.scan = null
    await start()
    await expect.poll(() => getDialogTexts().join()).toContain('无效泵车')
    phone.state.scan = `code ${assigned?.sid}`
    await tap('重新扫码')
    await expect.poll(() => getDialogTexts().join()).toContain('泵工')
    const [pump] = getVisibleDialogs().flatMap((dialog) => [
      ...dialog.querySelectorAll<HTMLButtonElement>('[aria-haspopup=dialog]'),
    ])
    expect(pump?.disabled).toBe(true)
    await tap('确认')
    await expect.poll(getSentBody).toMatchObject({ pumpCarID: assigned?.sid })
  })
})
