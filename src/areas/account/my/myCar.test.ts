import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useAppStore } from '@/store/modules/app'
import { useDriverStore } from '@/store/modules/driver'
import { signInAs, useTestStore } from '@/testing/testStore'
import { openMyCar } from './myCar'

const opened = useTestStore()
const server = useLocalServer()

/**
 * Signs in a driver and assigns trucks to them. `bound` and `driven` contain the indexes of the trucks that are bound to
 * the driver, and of those that the driver currently drives. Returns null, for no truck, followed by the IDs of all
 * trucks.
 */
async function assignTrucks({ bound, driven }: { bound: number[]; driven: number[] }): Promise<(string | null)[]> {
  const { id } = await signInAs('driver', server)
  const cars = server.world.cars.rows.filter(({ species }) => species === 'scsp_mixer')
  cars.forEach((car, index) => {
    car.driverIDs = bound.includes(index) ? id : ''
    car.driverID = driven.includes(index) ? id : ''
  })
  return [null, ...cars.map(({ carID }) => carID)]
}

// `shows` is an index in the list that `assignTrucks` returns: 0 for no truck, 1 for the first one.
it.each([
  { bound: [], driven: [], opens: undefined, shows: 0 },
  { bound: [0], driven: [], opens: 'mycarinfo', shows: 1 },
  { bound: [0], driven: [0], opens: 'mycarinfo', shows: 1 },
  { bound: [], driven: [1], opens: 'mycarinfo', shows: 2 },
  { bound: [0], driven: [1], opens: 'mycars', shows: 0 },
  { bound: [], driven: [0, 1], opens: 'mycars', shows: 0 },
  { bound: [0, 1], driven: [], opens: 'mycars', shows: 0 },
])(
  'shows the right page or message to a driver who is bound to trucks $bound and drives $driven',
  async ({ opens, shows, ...trucks }) => {
    const cars = await assignTrucks(trucks)
    await openMyCar()
    expect(opened).toEqual(opens ? [opens] : [])
    expect(useDriverStore().getMyCarInfo).toEqual({
      carID: cars[shows],
      boundFlag: shows > 0 && trucks.bound.length > 0,
    })
    const { visible, text } = useAppStore().getSnackBar
    expect(visible && text).toBe(!opens && '当前未绑定车辆')
  },
)
