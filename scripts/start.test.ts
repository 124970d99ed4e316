import { expect, it } from 'vitest'
import { demoUser } from '../devserver/world/seed/projects.ts'
import { HOME_PLACE } from '../devserver/world/seed/tenants.ts'
import { createWorld } from '../devserver/world/world.ts'

// `start.mjs` imports `HOME_PLACE`, too. The type check does not cover that script.
it('the URL that `npm start` prints for drivers has the position of their plant', () => {
  const world = createWorld()
  const [plantID = ''] = demoUser(world, 'driver')?.tids ?? []
  expect(HOME_PLACE).toEqual(world.tenants.find(plantID)?.geoFence.center)
})
