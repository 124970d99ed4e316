import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { currentParams } from '@/app/routeParams'
import { trackChange } from '@/store/requests/inFlight'
import { useTestStore } from '@/testing/testStore'
import KroSimulation from './KroSimulation.vue'
import { PackingScene } from './PackingScene'
import { simulate } from './simulate'

vi.mock('./PackingScene')
vi.mock('./simulate')
enableAutoUnmount(afterEach)
useTestStore()

const resolveLater = <T>(value: T) => {
  let resolve = () => {}
  const promise = new Promise<T>((end) => (resolve = () => end(value)))
  return { promise, resolve }
}

it.each(['while', 'after'])('draws the model once, even if an earlier change ends %s it loads', async (moment) => {
  vi.mocked(PackingScene).mockClear()
  const change = resolveLater(undefined)
  trackChange(change.promise)
  const simulation = resolveLater([[[1, 1, 1] as const]])
  vi.mocked(simulate).mockReturnValue(simulation.promise)
  currentParams.value = { ballCount: [1] }
  const screen = mount(KroSimulation)

  for (const { resolve } of moment === 'while' ? [change, simulation] : [simulation, change]) {
    resolve()
    // The screen reloads in a new task after the change.
    await new Promise((end) => setTimeout(end, 20))
  }
  expect(screen.text()).toContain('颗粒总数: 1')
  expect(PackingScene).toHaveBeenCalledTimes(1)
})
