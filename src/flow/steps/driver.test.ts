import { beforeEach, describe, expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import type { Car } from '@devserver/world/plantTypes'
import { setWaybillState, sendTruck } from '@devserver/world/logic/waybills'
import type { PhoneState } from '@/platform/simulated/phone'
import { useAppStore } from '@/store/modules/app'
import { useCarStore } from '@/store/modules/car'
import { useDriverStore } from '@/store/modules/driver'
import { usePhone } from '@/testing/phone'
import { signInAs, useTestStore } from '@/testing/testStore'
import { setDevMode } from '@/util/devMode'
import { registerEvents, startFuncList } from '../engine'
import { FlowTable } from '../flowTable'
import { StepRegistry } from '../stepRegistry'
import type { Flow } from '../types'

const server = useLocalServer()
useTestStore()

type FlowName = keyof typeof FlowTable.mixer_drivers

let userID: string
/** The driver's own truck, and one of another driver. */
let truck: Car
let otherTruck: Car

beforeEach(async () => {
  registerEvents(StepRegistry)
  userID = (await signInAs('driver', server)).id
  const { cars, waybills } = server.world
  for (const waybill of waybills.rows)
    if (waybill.driverID === userID) setWaybillState(server.world, waybill, 'ptds_cancelled')
  const mixers = cars.rows.filter(({ species }) => species === 'scsp_mixer')
  const find = (isBound: boolean) => mixers.find(({ driverIDs }) => driverIDs.includes(userID) === isBound)
  truck = release(find(true))
  otherTruck = release(find(false))
})

/** Takes the truck off duty and removes its driver. */
function release(car?: Car): Car {
  if (!car) throw new Error('no such truck')
  return Object.assign(car, { state: 'scst_offduty', driverID: '', onDutyDriverOID: '' })
}

/** Runs a flow and returns what its last step reported to the screen; undefined if the flow ended before that step. */
async function run(name: FlowName): Promise<object | undefined> {
  let result: object | undefined
  useAppStore().setSnackBar({ value: { visible: false, color: '', text: '' } })
  const mGetResult = (flow: Flow) => {
    result = flow[0]?.params
    return flow
  }
  await startFuncList({ mGetResult }, FlowTable.mixer_drivers[name])
  return result
}

const getSnackbarText = () => useAppStore().getSnackBar.text
const getFocusedTruck = () => {
  const { getDriverFocuseMixerOID, getDriverFocuseMixerBoundFlag, getDriverFocuseMixerIsOnDutyDriver } =
    useDriverStore()
  return [getDriverFocuseMixerOID, getDriverFocuseMixerBoundFlag, getDriverFocuseMixerIsOnDutyDriver]
}

it("switches the truck's state during the day, and rejects changes that the current state does not allow", async () => {
  const [longitude, latitude] = server.world.tenants.rows[0]?.geoFence.center ?? [0, 0]
  usePhone({ position: { longitude, latitude, accuracy: 10 } })
  await run('fetchDriverFocuseMixerInfoFuncList')
  expect(getFocusedTruck()).toEqual([truck.carID, true, false])

  await run('driverOnDutyFuncList')
  expect([getSnackbarText(), truck.driverID, truck.state]).toEqual(['状态切换成功', userID, 'scst_in'])
  expect(getFocusedTruck()).toEqual([truck.carID, true, true])

  expect(await run('driverPauseFuncList')).toEqual({ carState: 'scst_suspended', carStateShow: '暂停中' })
  expect([truck.state, useCarStore().getCarState]).toEqual(['scst_suspended', 'scst_suspended'])
  // Setting the same state again also succeeds.
  expect(await run('driverPauseFuncList')).toEqual({ carState: 'scst_suspended', carStateShow: '暂停中' })

  expect(await run('driverStandbyFuncList')).toEqual({ carState: 'scst_in', carStateShow: '就绪中' })
  expect([truck.state, server.requests().at(-1)?.body]).toEqual(['scst_in', { driverID: userID }])

  truck.state = 'scst_delivering'
  expect(await run('driverOffDutyFuncList')).toBeDefined()
  expect([getSnackbarText(), truck.driverID, getFocusedTruck()[2]]).toEqual(['车辆工作中不能休班', userID, true])

  truck.state = 'scst_in'
  await run('driverOffDutyFuncList')
  expect([getSnackbarText(), truck.driverID, getFocusedTruck()[2]]).toEqual(['状态切换成功', '', false])
})

describe('going on duty', () => {
  beforeEach(() => useDriverStore().setDriverFocuseMixerOID({ value: truck.carID }))

  /** Returns a phone's position this many metres north of the plant. A degree of latitude has 111,319.5 m. */
  const phoneAt = (metres: number): Partial<PhoneState> => {
    const [longitude, latitude] = server.world.tenants.rows[0]?.geoFence.center ?? [0, 0]
    return { position: { longitude, latitude: latitude + metres / 111_319.5, accuracy: 10 } }
  }
  const plantRadius = 300

  it.each<[string, number, string, boolean]>([
    ['just inside', plantRadius - 5, '状态切换成功', true],
    ['just outside', plantRadius + 5, '您当前不在搅拌站，无法当班！', false],
  ])('is possible only at the plant: %s', async (_, metres, text, isOnDuty) => {
    usePhone(phoneAt(metres))
    expect(await run('driverOnDutyFuncList')).toBeDefined()
    expect([getSnackbarText(), truck.driverID === userID]).toEqual([text, isOnDuty])
  })

  it('requires a position and a plant with a geofence', async () => {
    const phone = usePhone(phoneAt(0))
    phone.fail('position.current')
    expect(await run('driverOnDutyFuncList')).toBeDefined()
    expect(getSnackbarText()).toBe('您的定位获取失败，当班请联系调度！')

    usePhone(phoneAt(0))
    Object.assign(server.world.tenants.rows[0] ?? {}, { geoFence: null })
    expect(await run('driverOnDutyFuncList')).toBeDefined()
    expect([getSnackbarText(), truck.driverID]).toEqual(['搅拌站未设置地理围栏，当班请联系调度！', ''])
  })

  it('fails with a message while another driver is on duty in the truck', async () => {
    usePhone(phoneAt(0))
    truck.driverID = 'somebody'
    expect(await run('driverOnDutyFuncList')).toBeUndefined()
    expect(getSnackbarText()).toBe('另一个司机当班中, 请联系')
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
    expect(truck.driverID).toBe(userID)
  })
})

describe('the truck that a driver works on', () => {
  const assignDriver = (car: Car, state: Car['state']) => Object.assign(car, { driverID: userID, state })
  const releaseOtherTrucks = (count: number): Car[] => {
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
  ])(
    'is the last ready one, else the first paused one, else the first in maintenance: for the states %j, the one at index %i',
    async (states, chosen) => {
      const cars = releaseOtherTrucks(states.length)
      states.forEach((state, index) => cars[index] && assignDriver(cars[index], state))
      expect(await run('fetchDriverFocuseMixerInfoFuncList')).toBeDefined()
      expect(getFocusedTruck()).toEqual([cars[chosen]?.carID, false, true])
    },
  )

  it('is the one of the open waybill, even if the driver has also taken over another', async () => {
    assignDriver(truck, 'scst_in')
    const [order] = server.world.orders.rows
    if (!order) throw new Error('no order')
    sendTruck(server.world, order, Object.assign(otherTruck, { driverID: userID }), 10)
    await run('fetchDriverFocuseMixerInfoFuncList')
    expect(getFocusedTruck()).toEqual([otherTruck.carID, false, true])
  })

  it('is a free one if another driver is on duty in one of their trucks', async () => {
    const [newer, older] = releaseOtherTrucks(2)
    if (!newer || !older) throw new Error('not enough trucks')
    truck.driverIDs = ''
    for (const car of [newer, older]) car.driverIDs = userID
    Object.assign(newer, { driverID: 'somebody', onDutyDriverOID: 'somebody', state: 'scst_in' })
    await run('fetchDriverFocuseMixerInfoFuncList')
    expect(getFocusedTruck()).toEqual([older.carID, true, false])

    // With no free truck, the order of the states decides.
    Object.assign(older, { driverID: 'other', onDutyDriverOID: 'other', state: 'scst_suspended' })
    await run('fetchDriverFocuseMixerInfoFuncList')
    expect(getFocusedTruck()).toEqual([newer.carID, true, false])
  })

  it('is a replacement if one of their trucks is in maintenance or disabled', async () => {
    const bound = releaseOtherTrucks(3)
    const choose = async (states: Car['state'][]) => {
      states.forEach((state, index) => Object.assign(bound[index] ?? {}, { driverIDs: userID, state }))
      await run('fetchDriverFocuseMixerInfoFuncList')
      return bound.findIndex(({ carID }) => carID === getFocusedTruck()[0])
    }
    truck.driverIDs = ''
    expect(await choose(['scst_disabled', 'scst_maintenance', 'scst_offduty'])).toBe(2)
    expect(await choose(['scst_disabled', 'scst_maintenance', 'scst_disabled'])).toBe(1)
  })

  it('is unset if the driver has none, and stays the same if the request fails', async () => {
    truck.driverIDs = ''
    await run('fetchDriverFocuseMixerInfoFuncList')
    expect([...getFocusedTruck(), getSnackbarText()]).toEqual([null, false, false, '当前未绑定车辆'])

    useDriverStore().setDriverFocuseMixerOID({ value: 'kept' })
    server.fail({ path: '/base/api/v1/car', message: 'out of order' })
    expect(await run('fetchDriverFocuseMixerInfoFuncList')).toBeDefined()
    expect([getFocusedTruck()[0], getSnackbarText()]).toEqual(['kept', 'out of order'])

    // If the app doesn't know the truck yet, the user must not be told that they have none.
    useDriverStore().$reset()
    expect(await run('fetchDriverFocuseMixerInfoFuncList')).toBeUndefined()
  })
})
