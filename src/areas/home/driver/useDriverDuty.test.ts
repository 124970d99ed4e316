import { beforeEach, describe, expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import type { Car, Waybill } from '@devserver/world/plantTypes'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { platform } from '@/platform'
import { AppBus } from '@/store/appBus'
import { useAppStore } from '@/store/modules/app'
import { useCarStore } from '@/store/modules/car'
import { Abandoned, leaveScreen } from '@/store/requests/context'
import { beginSession } from '@/store/session/session'
import { usePhone } from '@/testing/phone'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import { DRIVER_SETTINGS, type DriverSettings, type DriverWork } from './driverWork'
import { useDriverDuty } from './useDriverDuty'

vi.mock('@/ui/alert', { spy: true })
const server = useLocalServer()
useTestStore()

let truck: Car
let waybill: Waybill
let work: DriverWork
let settings: DriverSettings
/** Runs while the confirmation dialog is open. */
let duringQuestion: () => void
const questions: string[] = []
const update = vi.fn(async () => undefined)

beforeEach(async () => {
  registerEvents(StepRegistry)
  const { id } = await signInAs('driver', server)
  const { cars, waybills } = server.world
  waybill = requireRecord(waybills.rows.find(({ driverID, state }) => driverID === id && state === 'ptds_delivering'))
  truck = requireRecord(cars.find(waybill.carID))
  await AppBus.vm.fetchRmcmanufacturer()
  work = { car: truck, state: truck.state, isOnDuty: true, waybill, queues: {} }
  settings = { ...DRIVER_SETTINGS }
  duringQuestion = () => undefined
  questions.length = 0
  update.mockClear()
  usePhone()
})

function requireRecord<T>(found: T | undefined): T {
  if (!found) throw new Error('not in the seed')
  return found
}

async function tap(title: string): Promise<string> {
  useAppStore().setSnackBar({ value: { visible: false, color: '', text: '' } })
  vi.mocked(askUser).mockImplementation(async (question) => {
    questions.push(question)
    duringQuestion()
    return true
  })
  const duty = useDriverDuty({ work: () => work, settings: () => settings, showDutyChange: () => undefined, update })
  await duty
    .getActions()
    .find((action) => action.title === title)
    ?.action()
  return useAppStore().getSnackBar.text
}

function endTrip(state: Car['state']): void {
  Object.assign(truck, { state, lastTaskDetailID: '' })
  work = { ...work, state, waybill: undefined }
}

it('pauses the truck that was shown at the tap, even if a refresh has loaded another one since', async () => {
  endTrip('scst_in')
  const otherTruck = requireRecord(
    server.world.cars.rows.find(({ carID, state }) => carID !== truck.carID && state === 'scst_in'),
  )
  duringQuestion = () => (work = { ...work, car: otherTruck })
  await tap('暂停')
  expect([truck.state, otherTruck.state, questions]).toEqual(['scst_suspended', 'scst_in', ['确定暂停车辆?']])
  expect(update).toHaveBeenCalledOnce()
})

it.each([
  ['暂停', 'scst_in', '车辆状态已变更，页面刷新后，再操作'],
  ['就绪', 'scst_suspended', '车辆状态已变更，页面刷新后再操作'],
  ['休班', 'scst_in', '您正在工作中，若需要休班，请联系调度！'],
] as const)('refuses %s if a dispatcher has assigned the truck in the meantime', async (title, state, text) => {
  endTrip(state)
  if (title === '休班') truck.state = 'scst_loading'
  else duringQuestion = () => (truck.state = 'scst_loading')
  expect(await tap(title)).toBe(text)
  expect([truck.state, update.mock.calls.length]).toEqual(['scst_loading', 1])
})

it.each([
  ['暂停', 'scst_in', 'scst_suspended'],
  ['当班', 'scst_offduty', 'scst_in'],
] as const)('%s takes effect even if the driver leaves the screen right after confirming', async (title, from, to) => {
  endTrip(from)
  const [longitude = 0, latitude = 0] = AppBus.vm.getRmcmanufacturer()?.geoFence?.center ?? []
  usePhone({ position: { longitude, latitude, accuracy: 10 } })
  server.fail({ path: '/', delay: 50 })
  const tapping = tap(title)
  await vi.waitFor(() => expect(questions).toHaveLength(1))
  setTimeout(leaveScreen, 20)
  await tapping
  expect(truck.state).toBe(to)
})

describe('setting the truck to ready', () => {
  const phoneInside = 'app-set-vehicle-standby-driver-inside'
  const truckInside = 'app-set-vehicle-standby-mixer-inside'
  /** Distances from the plant in degrees of latitude. */
  const [away, atPlant] = [0.01, 0]

  it.each([
    ['no required location', {}, away, away, ''],
    ['phone and truck at the plant', { [phoneInside]: true, [truckInside]: true }, atPlant, atPlant, ''],
    ['phone elsewhere', { [phoneInside]: true }, away, atPlant, '司机不在厂商地理围栏内,无法设置搅拌车就绪'],
    ['truck elsewhere', { [truckInside]: true }, atPlant, away, '车辆不在厂商地理围栏内,无法设置搅拌车就绪'],
    ['truck without GPS data', { [truckInside]: true }, atPlant, NaN, '车辆不在厂商地理围栏内,无法设置搅拌车就绪'],
  ])('checks the required locations: %s', async (_, requirements, phoneOffset, truckOffset, message) => {
    endTrip('scst_suspended')
    settings = { ...settings, ...requirements }
    const [lon = 0, lat = 0] = AppBus.vm.getRmcmanufacturer()?.geoFence?.center ?? []
    // The app ignores the sign of the longitude.
    usePhone({ position: { longitude: -lon, latitude: lat + phoneOffset, accuracy: 10 } })
    const position = Number.isNaN(truckOffset)
      ? { lon: undefined, lat: undefined, dateTime: undefined }
      : { lon, lat: lat + truckOffset }
    Object.assign(truck, position)
    expect(await tap('就绪')).toBe(message)
    expect(truck.state).toBe(message ? 'scst_suspended' : 'scst_in')
  })

  /** Places the truck and the phone at the plant. The driver leaves while the truck's position is loading. */
  function leaveDuringCheck() {
    settings = { ...settings, [phoneInside]: true, [truckInside]: true }
    const [lon = 0, lat = 0] = AppBus.vm.getRmcmanufacturer()?.geoFence?.center ?? []
    Object.assign(truck, { lon, lat })
    usePhone({ position: { longitude: lon, latitude: lat, accuracy: 10 } })
    const cars = useCarStore()
    const { judgeCarInsideBaseGeoFence } = cars
    vi.spyOn(cars, 'judgeCarInsideBaseGeoFence').mockImplementationOnce((payload) => {
      const checking = judgeCarInsideBaseGeoFence(payload)
      leaveScreen()
      return checking
    })
  }

  it('asks no question after the driver has left during the check, and tells them that nothing was sent', async () => {
    endTrip('scst_suspended')
    leaveDuringCheck()
    expect(await tap('就绪')).toBe('您离开时车辆还在核对，没有提交')
    expect([truck.state, questions]).toEqual(['scst_suspended', []])
  })

  it('ends a trip even if the driver leaves during the check, because they have already confirmed', async () => {
    waybill.endProductionTime = '2020-05-20T06:00:00Z'
    leaveDuringCheck()
    await tap('就绪')
    expect([waybill.state, questions]).toEqual(['ptds_completed', ['你正在工作中，不能切换状态!是否强行回厂就绪?']])
  })

  it('does not end a trip if the driver signs out while the phone is determining its position', async () => {
    waybill.endProductionTime = '2020-05-20T06:00:00Z'
    const stateBefore = waybill.state
    settings = { ...settings, [phoneInside]: true }
    const [longitude = 0, latitude = 0] = AppBus.vm.getRmcmanufacturer()?.geoFence?.center ?? []
    vi.spyOn(platform.position, 'current').mockImplementationOnce(async () => {
      beginSession()
      await signInAs('driver', server)
      return { longitude, latitude, accuracy: 10 }
    })
    await expect(tap('就绪')).rejects.toThrow(Abandoned)
    expect(waybill.state).toBe(stateBefore)
  })
})

it('ends a trip manually only if enough time has passed since production', async () => {
  const secondsAgo = (seconds: number) => new Date(Date.now() - seconds * 1000).toISOString()
  settings = { ...settings, 'app-driver-complete-task-detail-interval': 1000 }
  Object.assign(waybill, { endProductionTime: secondsAgo(995) })
  expect(await tap('就绪')).toBe(`无法强制就绪回厂,请保证货单生产完成大于${1000 / 60}分钟`)
  expect(waybill.state).toBe('ptds_delivering')

  Object.assign(waybill, { endProductionTime: secondsAgo(1005) })
  await tap('就绪')
  expect([waybill.state, waybill.notes]).toEqual(['ptds_completed', '司机端手动完成货单'])
  expect(questions.slice(-2)).toEqual(['你正在工作中，不能切换状态!是否强行回厂就绪?', '确定恢复车辆?'])
  expect(truck.state).toBe('scst_in')
})

it('asks for no second confirmation if the plant sets returning trucks to ready automatically', async () => {
  settings = { ...settings, 'mixer-back-auto-state': 'scst_in' }
  requireRecord(server.world.configs.find('mixer-back-auto-state')).value = 'scst_in'
  Object.assign(waybill, { endProductionTime: '2020-05-20T06:00:00Z' })
  expect(await tap('就绪')).not.toContain('已变更')
  expect([truck.state, questions]).toEqual(['scst_in', ['你正在工作中，不能切换状态!是否强行回厂就绪?']])
})

it('asks for no second confirmation after the driver has left the home page', async () => {
  Object.assign(waybill, { endProductionTime: '2020-05-20T06:00:00Z' })
  duringQuestion = leaveScreen
  await tap('就绪')
  expect([waybill.state, questions]).toEqual(['ptds_completed', ['你正在工作中，不能切换状态!是否强行回厂就绪?']])
})
