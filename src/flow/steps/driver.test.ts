import { beforeEach, describe, expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import type { Car } from '@devserver/world/plantTypes'
import { setWaybillState, sendTruck } from '@devserver/world/moves/waybills'
import type { PhoneState } from '@/platform/simulated/phone'
import { useAppStore } from '@/store/modules/app'
import { useCarStore } from '@/store/modules/car'
import { useDriverStore } from '@/store/modules/driver'
import { usePhone } from '@/testing/phone'
import { signInAs, useShell } from '@/testing/shell'
import { setDevMode } from '@/util/devMode'
import { registerEvents, startFuncList } from '../engine'
import { FlowTable } from '../flowTable'
import { StepRegistry } from '../stepRegistry'
import type { Flow } from '../types'

const server = useLocalServer()
useShell()

type FlowName = keyof typeof FlowTable.mixer_drivers

let me: string
/** The driver's own truck, and one of another driver. */
let truck: Car
let other: Car

beforeEach(async () => {
  registerEvents(StepRegistry)
  me = (await signInAs('driver', server)).id
  const { cars, waybills } = server.world
  for (const waybill of waybills.rows)
    if (waybill.driverID === me) setWaybillState(server.world, waybill, 'ptds_cancelled')
  const mixers = cars.rows.filter(({ species }) => species === 'scsp_mixer')
  const find = (mine: boolean) => mixers.find(({ driverIDs }) => driverIDs.includes(me) === mine)
  truck = release(find(true))
  other = release(find(false))
})

/** Takes the truck off duty and removes its driver. */
function release(car?: Car): Car {
  if (!car) throw new Error('no such truck')
  return Object.assign(car, { state: 'scst_offduty', driverID: '', onDutyDriverOID: '' })
}

/** Runs a flow and returns what its last step reported to the screen; undefined if none did. */
async function run(name: FlowName): Promise<object | undefined> {
  let heard: object | undefined
  useAppStore().setSnackBar({ value: { visible: false, color: '', text: '' } })
  const mGetResult = (flow: Flow) => {
    heard = flow[0]?.params
    return flow
  }
  await startFuncList({ mGetResult }, FlowTable.mixer_drivers[name])
  return heard
}

const said = () => useAppStore().getSnackBar.text
const focus = () => {
  const { getDriverFocuseMixerOID, getDriverFocuseMixerBoundFlag, getDriverFocuseMixerIsOnDutyDriver } =
    useDriverStore()
  return [getDriverFocuseMixerOID, getDriverFocuseMixerBoundFlag, getDriverFocuseMixerIsOnDutyDriver]
}

it("switches the truck's state during the day, and rejects changes that the current state does not allow", async () => {
  const [longitude, latitude] = server.world.tenants.rows[0]?.geoFence.center ?? [0, 0]
  usePhone({ position: { longitude, latitude, accuracy: 10 } })
  await run('fetchDriverFocuseMixerInfoFuncList')
  expect(focus()).toEqual([truck.carID, true, false])

  await run('driverOnDutyFuncList')
  expect([said(), truck.driverID, truck.state]).toEqual(['状态切换成功', me, 'scst_in'])
  expect(focus()).toEqual([truck.carID, true, true])

  expect(await run('driverPauseFuncList')).toEqual({ carState: 'scst_suspended', carStateShow: '暂停中' })
  expect([truck.state, useCarStore().getCarState]).toEqual(['scst_suspended', 'scst_suspended'])
  // A state that is already set counts as a success.
  expect(await run('driverPauseFuncList')).toEqual({ carState: 'scst_suspended', carStateShow: '暂停中' })

  expect(await run('driverStandbyFuncList')).toEqual({ carState: 'scst_in', carStateShow: '就绪中' })
  expect([truck.state, server.requests().at(-1)?.body]).toEqual(['scst_in', { driverID: me }])

  truck.state = 'scst_delivering'
  expect(await run('driverOffDutyFuncList')).toBeDefined()
  expect([said(), truck.driverID, focus()[2]]).toEqual(['车辆工作中不能休班', me, true])

  truck.state = 'scst_in'
  await run('driverOffDutyFuncList')
  expect([said(), truck.driverID, focus()[2]]).toEqual(['状态切换成功', '', false])
})

describe('going on duty', () => {
  beforeEach(() => useDriverStore().setDriverFocuseMixerOID({ value: truck.carID }))

  /** Returns a phone's position this many metres north of the plant. A degree of latitude has 111,319.5 m. */
  const at = (metres: number): Partial<PhoneState> => {
    const [longitude, latitude] = server.world.tenants.rows[0]?.geoFence.center ?? [0, 0]
    return { position: { longitude, latitude: latitude + metres / 111_319.5, accuracy: 10 } }
  }
  const plantRadius = 300

  it.each<[string, number, string, boolean]>([
    ['just inside', plantRadius - 5, '状态切换成功', true],
    ['just outside', plantRadius + 5, '您当前不在搅拌站，无法当班！', false],
  ])('is possible only at the plant: %s', async (_, metres, text, isOnDuty) => {
    usePhone(at(metres))
    expect(await run('driverOnDutyFuncList')).toBeDefined()
    expect([said(), truck.driverID === me]).toEqual([text, isOnDuty])
  })

  it('requires a position and a plant with a geofence', async () => {
    const phone = usePhone(at(0))
    phone.fail('position.current')
    expect(await run('driverOnDutyFuncList')).toBeDefined()
    expect(said()).toBe('您的定位获取失败，当班请联系调度！')

    usePhone(at(0))
    Object.assign(server.world.tenants.rows[0] ?? {}, { geoFence: null })
    expect(await run('driverOnDutyFuncList')).toBeDefined()
    expect([said(), truck.driverID]).toEqual(['搅拌站未设置地理围栏，当班请联系调度！', ''])
  })

  it('fails with a message while another driver is on duty in the truck', async () => {
    usePhone(at(0))
    truck.driverID = 'somebody'
    expect(await run('driverOnDutyFuncList')).toBeUndefined()
    expect(said()).toBe('另一个司机当班中, 请联系')
  })

  it('is possible in a browser only in developer mode', async () => {
    expect(await run('driverOnDutyFuncList')).toBeUndefined()
    expect([useAppStore().getSnackBar.visible, server.requests()]).toEqual([false, []])
    setDevMode(true)
    try {
      await run('driverOnDutyFuncList')
    } finally {
      setDevMode(false)
    }
    expect(truck.driverID).toBe(me)
  })
})

describe('the truck that a driver works on', () => {
  const drive = (car: Car, state: Car['state']) => Object.assign(car, { driverID: me, state })
  const more = (count: number): Car[] => {
    const free = server.world.cars.rows.filter(
      ({ species, carID }) => species === 'scsp_mixer' && carID !== truck.carID,
    )
    return free
      .slice(0, count)
      .map((car, index) => Object.assign(release(car), { createTime: `2020-0${9 - index}-01` }))
  }

  it.each<[Car['state'][], number]>([
    [['scst_suspended', 'scst_in', 'scst_in'], 2],
    [['scst_maintenance', 'scst_suspended', 'scst_suspended'], 1],
    [['scst_maintenance', 'scst_maintenance'], 0],
  ])('is chosen by state: of trucks in the states %j, the one at index %i', async (states, chosen) => {
    const cars = more(states.length)
    states.forEach((state, index) => cars[index] && drive(cars[index], state))
    expect(await run('fetchDriverFocuseMixerInfoFuncList')).toBeDefined()
    expect(focus()).toEqual([cars[chosen]?.carID, false, true])
  })

  it('is the one of the open waybill, even if the driver has also taken over another', async () => {
    drive(truck, 'scst_in')
    const [order] = server.world.orders.rows
    if (!order) throw new Error('no order')
    sendTruck(server.world, order, Object.assign(other, { driverID: me }), 10)
    await run('fetchDriverFocuseMixerInfoFuncList')
    expect(focus()).toEqual([other.carID, false, true])
  })

  it('is unset if the driver has none, and stays the same if the request fails', async () => {
    truck.driverIDs = ''
    await run('fetchDriverFocuseMixerInfoFuncList')
    expect([...focus(), said()]).toEqual([null, false, false, '当前未绑定车辆'])

    useDriverStore().setDriverFocuseMixerOID({ value: 'kept' })
    server.fail({ path: '/base/api/v1/car', message: 'out of order' })
    expect(await run('fetchDriverFocuseMixerInfoFuncList')).toBeDefined()
    expect([focus()[0], said()]).toEqual(['kept', 'out of order'])

    // If the app doesn't know the truck yet, the user must not be told that they have none.
    useDriverStore().$reset()
    expect(await run('fetchDriverFocuseMixerInfoFuncList')).toBeUndefined()
  })
})
