import { beforeEach, expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useAppStore } from './app'
import { useCarStore } from './car'
import { useLoginStore } from './login'

const server = useLocalServer()
useTestStore()

const GNSS = '/ibase/api/v1/car-last-gnss-info'
const truck = () => ({ id: 'car0001' })
const getSnackbarText = () => {
  const { visible, text } = useAppStore().getSnackBar
  return visible ? text : undefined
}

beforeEach(async () => {
  await signInAs('driver', server)
})

it('detects whether a truck is at the plant, and distinguishes missing satellite data from errors', async () => {
  const car = useCarStore()
  const judge = async () => {
    await car.judgeCarInsideBaseGeoFence(truck())
    return car.getInsideBaseGeoFenceFlag
  }
  const record = server.world.cars.find('car0001')
  const [lon, lat] = server.world.tenants.rows[0]?.geoFence.center ?? []
  Object.assign(record ?? {}, { lon, lat })
  expect(await judge()).toBe(0)
  Object.assign(record ?? {}, { lon: 119 })
  expect(await judge()).toBe(1)
  Object.assign(record ?? {}, { lon: undefined })
  expect(await judge()).toBe(2)
  expect(getSnackbarText()).toBeUndefined()

  server.fail({ path: GNSS, message: 'vehicle not found' })
  await expect(judge()).rejects.toThrow()
  expect([car.getInsideBaseGeoFenceFlag, getSnackbarText()]).toEqual([2, '找不到车辆'])
})

it('shows no error to customers if the position of a truck is unknown', async () => {
  const car = useCarStore()
  await car.fetchCarLocationForCustomer(truck())
  expect(car.getCarLocation?.code).toBe('01')

  server.fail({ path: GNSS, message: 'GPS data not found' })
  await car.fetchCarLocationForCustomer(truck())
  expect([car.getCarLocation, car.getNoGPSCarOID, getSnackbarText()]).toEqual([undefined, 'car0001', undefined])
})

it('keeps no data of the previous truck when another one is loaded or fails to load', async () => {
  const car = useCarStore()
  Object.assign(server.world.cars.find('car0002') ?? {}, { onDutyDriverOID: undefined, onDutyDriverName: undefined })
  await car.fetchCarInfo(truck())
  expect(car.getCarInfo.onDutyDriverName).toBeTruthy()
  await car.fetchCarInfo({ id: 'car0002' })
  expect([car.getCarInfo.code, car.getCarInfo.onDutyDriverName, car.getOnDutyDriverOID]).toEqual(['02', undefined, ''])

  await expect(car.fetchCarInfo({ id: 'gone' })).rejects.toThrow()
  expect([car.getCarInfo, getSnackbarText()]).toEqual([{ carID: '', state: '', onDutyDriverOID: '' }, '找不到车辆'])
})

it('a duty change does not affect another truck that the user has opened since', async () => {
  const car = useCarStore()
  const driverID = useLoginStore().getUserId
  Object.assign(server.world.cars.find('car0001') ?? {}, { state: 'scst_in', driverID, onDutyDriverOID: driverID })
  await car.fetchCarInfo(truck())
  await car.driverPause(truck())
  expect(car.getCarState).toBe('scst_suspended')

  await car.fetchCarInfo({ id: 'car0002' })
  const otherCar = { ...car.getCarInfo }
  await car.driverStandby(truck())
  await car.driverOffDuty(truck())
  expect(car.getCarInfo).toEqual(otherCar)
})
