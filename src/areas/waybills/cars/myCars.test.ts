import { expect, it } from 'vitest'
import type { MixerCar } from '@/store/records/car'
import { carsOf } from './myCars'

it('lists the trucks that the driver currently drives before those bound to them, without duplicates', () => {
  const car = (carID: string) => ({ carID }) as MixerCar
  const mine = carsOf([car('own'), car('old')], [car('a'), car('own'), car('b')])
  expect(mine.map(({ carID }) => carID)).toEqual(['b', 'a', 'own', 'old'])
})
