import { expect, it } from 'vitest'
import type { MixerCar } from '@/store/records/car'
import { mergeCars } from './myCars'

it('lists the driven trucks in reverse order, then those bound to the driver, without duplicates', () => {
  const car = (carID: string) => ({ carID }) as MixerCar
  const cars = mergeCars([car('own'), car('old')], [car('a'), car('own'), car('b')])
  expect(cars.map(({ carID }) => carID)).toEqual(['b', 'a', 'own', 'old'])
})
