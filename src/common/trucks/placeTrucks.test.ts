import { flushPromises, mount } from '@vue/test-utils'
import { describe, expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { navigation } from '@/app/navigation'
import { AppBus } from '@/store/appBus'
import type { Order } from '@/store/records/order'
import type { Waybill, WaybillState } from '@/store/records/waybill'
import { takeScrollPosition } from '@/util/scrollPosition'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroDiagramOrderInfo from './KroDiagramOrderInfo.vue'
import { calculateOverlying, getWaybillsInFactory, getWaybillsInSite, spreadChips, type TruckChip } from './placeTrucks'

const server = useLocalServer()
const opened = useTestStore()

const ROAD = 269

function truck(carNo: string, state: WaybillState, position?: number): Waybill {
  const carLocation = position === undefined ? '' : JSON.stringify({ position, dateTime: Date.now() / 1000 })
  const ids = { taskDetailID: carNo, taskID: 'order', carID: `car ${carNo}` }
  return { ...ids, carNo, state, taskDetailCompute: { carLocation } } as Waybill
}

describe('the trucks of an order', () => {
  const places = (state: 'ptds_delivering' | 'ptds_returning', positions: (number | undefined)[], road = ROAD) =>
    calculateOverlying(
      state,
      positions.map((position, index) => truck(`${index}`, state, position)),
      road,
    ).map(({ carNo, left }) => [carNo, Number(left.toFixed(1))])

  it.each([
    { on: 'ptds_delivering', positions: [0], shown: [['0', 0]] },
    { on: 'ptds_delivering', positions: [100], shown: [['0', 0]] },
    { on: 'ptds_delivering', positions: [undefined], shown: [['0', 0]] },
    { on: 'ptds_returning', positions: [100], shown: [['0', 224]] },
    { on: 'ptds_returning', positions: [200], shown: [['0', 224]] },
    { on: 'ptds_returning', positions: [undefined], shown: [['0', 224]] },
    { on: 'ptds_returning', positions: [150], shown: [['0', 134.5]] },
    // Trucks 0 and 2 are in the same segment and share a chip at the position of the leading one. Truck 1 is close, but
    // in the next segment.
    {
      on: 'ptds_delivering',
      positions: [40, 52, 50],
      shown: [
        ['2+', 134.5],
        ['1', 139.9],
      ],
    },
    { on: 'ptds_delivering', positions: [99.9], shown: [['0', 268.7]] },
  ] as const)('are placed on the road by their progress ($on at $positions)', ({ on, positions, shown }) => {
    expect(places(on, [...positions])).toEqual(shown)
  })

  it('do not overlap, even if they are close to each other and to the site', () => {
    const trucks = [0, 10, 16.7, 33.4, 51, 66.9, 83.6, 99.9].map((position, index) =>
      truck(`${index}`, 'ptds_delivering', position),
    )
    const lefts = spreadChips(calculateOverlying('ptds_delivering', trucks, ROAD), ROAD).map(({ left }) => left)
    expect(lefts.length).toBeGreaterThan(4)
    lefts.slice(1).forEach((left, index) => expect(left - (lefts[index] ?? 0)).toBeGreaterThanOrEqual(44))
    expect(Math.max(...lefts)).toBeLessThanOrEqual(ROAD - 44)
  })

  it.each([
    ['the chips of long numbers are wider', 3, [65, 133, 201]],
    ['too many chips are spread evenly over the road', 5, [0, 50.25, 100.5, 150.75, 201]],
  ])('%s', (_what, count, lefts) => {
    const chips = Array.from({ length: count }, () => ({ ...truck('皖A12345', 'ptds_delivering'), left: ROAD }))
    expect(spreadChips(chips as TruckChip[], ROAD).map(({ left }) => left)).toEqual(lefts)
  })

  it('are not grouped while the road is hidden', () => {
    const shown = [
      ['0', 0],
      ['1', 0],
    ]
    expect(places('ptds_delivering', [40, 50], 0)).toEqual(shown)
    expect(places('ptds_returning', [140, 150], 0)).toEqual(shown)
  })

  it.each([
    [3, ['0', '1', '2']],
    [4, ['0', '1', '2+']],
    [5, ['0', '1', '3+']],
  ])('are grouped at the plant and at the site only if there are more than three: %i', (count, shown) => {
    const trucks = (state: WaybillState) => Array.from({ length: count }, (_, index) => truck(`${index}`, state))
    expect(getWaybillsInFactory(trucks('ptds_producing')).map(({ carNo }) => carNo)).toEqual(shown)
    expect(getWaybillsInSite(trucks('ptds_delaying')).map(({ carNo }) => carNo)).toEqual(shown)
  })
})

describe('the diagram of an order', () => {
  const waybills = [
    ...['1', '2', '3', '4'].map((carNo) => truck(carNo, 'ptds_waiting')),
    truck('苏A12345', 'ptds_delivering', 40),
    truck('6', 'ptds_delivering', 50),
    truck('7', 'ptds_returning', 120),
    truck('8', 'ptds_unloading'),
  ]
  const order = { taskID: 'order', statisticsCa: 10, reportCa: 0, waybills } as Order & { waybills: Waybill[] }
  const chips = (diagram: ReturnType<typeof mount>) => diagram.findAll('.truck-tag').map((chip) => chip.text())

  it('is drawn again when its width changes', async () => {
    let resize: (width: number) => void = () => undefined
    vi.stubGlobal(
      'ResizeObserver',
      class {
        constructor(callback: (entries: object[]) => void) {
          resize = (width) => callback([{ contentRect: { width } }])
        }
        observe() {}
        disconnect() {}
      },
    )
    const diagram = mount(KroDiagramOrderInfo, { props: { order } })
    vi.unstubAllGlobals()
    expect(chips(diagram)).toEqual(['1', '2', '2+', '苏A123...', '6', '7', '8'])
    resize(ROAD)
    await flushPromises()
    expect(chips(diagram)).toEqual(['1', '2', '2+', '2+', '7', '8'])
    resize(0)
    await flushPromises()
    expect(chips(diagram)).toHaveLength(7)
  })

  it('hides trucks at the plant from pump crews, and shows no progress until a volume is reported', async () => {
    await signInAs('pump', server)
    const diagram = mount(KroDiagramOrderInfo, { props: { order } })
    expect(chips(diagram)).toEqual(['苏A123...', '6', '7', '8'])
    const percent = () => diagram.get('[role=progressbar]').attributes('aria-valuenow')
    expect(percent()).toBe('0')
    await diagram.setProps({ order: { ...order, reportCa: 8 } })
    expect(percent()).toBe('100')
  })

  it.each([
    ['2+', 'orderinfochange', undefined],
    ['1', 'waybillinfo', undefined],
    ['6', 'mapnavigation', false],
    ['7', 'mapnavigation', true],
    ['8', 'waybillinfo', undefined],
  ])('responds to a tap on %s by opening %s', async (chip, route, isReturning) => {
    const openRoute = vi.spyOn(navigation, 'openRoute')
    const diagram = mount(KroDiagramOrderInfo, { props: { order } })
    await diagram
      .findAll('.truck-tag')
      .find((one) => one.text() === chip)
      ?.trigger('click')
    expect(opened).toEqual([route])
    expect(takeScrollPosition()).toBeDefined()
    if (isReturning === undefined) return
    expect(openRoute.mock.lastCall?.[1]).toMatchObject({ isReturning, isPump: false, waybill: { carNo: chip } })
    expect([AppBus.vm.getOrderOID(), AppBus.vm.getCarOID()]).toEqual(['order', `car ${chip}`])
  })
})
