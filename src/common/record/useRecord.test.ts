import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useRecord } from './useRecord'

it('asks for nothing once its screen was left, when something that the user did there ends', async () => {
  const load = vi.fn(async () => undefined)
  const screen = effectScope()
  const record = screen.run(() => useRecord({ load, held: () => ({}) }))
  screen.stop()
  expect(await record?.refresh()).toBe(false)
  expect(load).toHaveBeenCalledTimes(1)
})
