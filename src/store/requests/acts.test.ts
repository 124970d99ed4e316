import { describe, expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useShell } from '@/testing/shell'
import { askUser } from '@/util/alert'
import { useAppStore } from '../modules/app'
import { useCarStore } from '../modules/car'
import { useMessageStore } from '../modules/message'
import { useOrderStore } from '../modules/order'
import type { OrderState } from '../records/order'
import { MovedOn } from './sent'
import { Declined, leaveScreen } from './waiting'

vi.mock('@/util/alert', () => ({ askUser: vi.fn(async () => false) }))

const server = useLocalServer()
useShell()

const APPROVE = '/ibase/api/v1/prd-task/actions/approve'

/** Opens an order in one state, while the server already has it in another. */
async function open(state: OrderState, now = state) {
  await signInAs('sale', server)
  const order = server.world.orders.rows.find((one) => one.state === 'pts_signing')
  if (!order) throw new Error('there is no order to be approved')
  order.state = state
  const orders = useOrderStore()
  await orders.fetchOrderByOID({ id: order.taskID })
  order.state = now
  return { id: order.taskID, order, orders }
}

const said = () => {
  const { visible, text } = useAppStore().getSnackBar
  return visible ? text : undefined
}

describe('an act on a record', () => {
  it.each([{ lost: true }, { status: 504 }, { status: 502, message: 'Bad Gateway' }])(
    'that was done counts as done, though its answer was %j',
    async (fault) => {
      const { id, orders } = await open('pts_signing')
      server.fail({ path: APPROVE, done: true, ...fault })
      await orders.approveOrder({ id, data: {} })
      expect([orders.getOrderInfo?.state, said()]).toEqual(['pts_arranging', undefined])
    },
  )

  it('that somebody else has done already counts as done, but only with all that the user sent', async () => {
    const { id, order, orders } = await open('pts_signing', 'pts_arranging')
    order.ecaSalesman = 75
    await orders.approveOrder({ id, data: { ecaSalesman: 75 } })
    expect(orders.getOrderInfo?.state).toBe('pts_arranging')

    // Neither a refusal nor a lost answer makes a colleague's figures the user's own.
    for (const fault of [undefined, { path: APPROVE, status: 504 }]) {
      orders.setOrderByOID({ taskID: id, state: 'pts_signing' })
      if (fault) server.fail(fault)
      await expect(orders.approveOrder({ id, data: { ecaSalesman: 7 } })).rejects.toThrow(MovedOn)
      expect(said()).toBe('状态已变更，请查看最新状态')
    }
  })

  it('that cannot be done any more says so, and every screen shows where the record stands', async () => {
    const { id, orders } = await open('pts_signing', 'pts_cancelled')
    await expect(orders.approveOrder({ id, data: {} })).rejects.toThrow(MovedOn)
    expect([orders.getOrderInfo?.state, said()]).toEqual(['pts_cancelled', '状态已变更，请查看最新状态'])
  })

  it('on several records says so when somebody else was faster with one of them', async () => {
    await signInAs('sale', server)
    const orders = useOrderStore()
    const [sequence] = server.world.sequences.rows
    const stages = (sequence?.sequenceTask ?? []).flatMap(({ taskSid }) => server.world.orders.find(taskSid) ?? [])
    await orders.fetchOrdersForRefresh({ data: { filter: { state: ['pts_signing'] } } })
    Object.assign(stages.at(-1) ?? {}, { state: 'pts_cancelled' })
    const data = { sid: sequence?.sid, tasks: stages.map(({ taskID }) => ({ taskID })) }
    await expect(orders.approveSequenceOrder({ data })).rejects.toThrow(MovedOn)
    expect([said(), stages[0]?.state]).toEqual(['状态已变更，请查看最新状态', 'pts_signing'])
  })

  it('that is refused for another reason says why, whatever has become of the record', async () => {
    const { id, orders } = await open('pts_signing', 'pts_cancelled')
    server.fail({ path: APPROVE, message: 'flat tyre' })
    await expect(orders.approveOrder({ id, data: {} })).rejects.not.toThrow(MovedOn)
    expect([orders.getOrderInfo?.state, said()]).toEqual(['pts_cancelled', expect.stringContaining('flat tyre')])
  })
})

it('a truck that a colleague drives is not the user’s, though it is on duty', async () => {
  const driver = await signInAs('driver', server)
  const car = server.world.cars.rows.find(({ driverIDs }) => driverIDs.split(',').includes(driver.id))
  const colleague = server.world.users.rows.find(
    ({ id, rights }) => id !== driver.id && rights.includes('driver-login'),
  )
  if (!car || !colleague) throw new Error('nobody to drive')
  const cars = useCarStore()
  Object.assign(car, { state: 'scst_offduty', driverID: '' })
  await cars.fetchCarInfo({ id: car.carID })
  for (const state of ['scst_in', 'scst_loading'] as const) {
    Object.assign(car, { state, driverID: colleague.id, onDutyDriverOID: colleague.id })
    await expect(cars.driverOnDuty({ id: car.carID })).rejects.toThrow()
    expect(said()).toBe(`另一个司机当班中, 请联系 ${colleague.name}`)
  }
})

it.each([504, 500])(
  'what may have been created before a bare %i is sent again only when the user says so',
  async (status) => {
    vi.mocked(askUser).mockClear()
    await signInAs('driver', server)
    const report = (body = '爆胎') => useMessageStore().sendMsg({ data: { type: 'report_mixing_car_breakdown', body } })
    const sent = () => server.requests().filter(({ method }) => method === 'POST').length
    server.fail({ path: '/bills/api/v1/prd-task-msg', message: 'out of order', times: 1 })
    await expect(report()).rejects.toThrow()
    server.fail({ path: '/bills/api/v1/prd-task-msg', status, done: true, times: 1 })
    await expect(report()).rejects.toThrow()
    expect(sent()).toBe(2)
    expect(askUser).not.toHaveBeenCalled()

    await expect(report('右后轮爆胎')).rejects.toThrow(Declined)
    // Whoever opens the form anew and fills in the same is asked, too.
    leaveScreen()
    await expect(report()).rejects.toThrow(Declined)
    expect(sent()).toBe(2)
    vi.mocked(askUser).mockResolvedValueOnce(true)
    await report()
    await report()
    expect(sent()).toBe(4)
    expect(askUser).toHaveBeenCalledTimes(3)
  },
)
