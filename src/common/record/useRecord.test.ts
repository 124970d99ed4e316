import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { LoadState } from '../list/usePagedList'
import { useRecord } from './useRecord'

it('asks for nothing once its screen was left, when something that the user did there ends', async () => {
  const load = vi.fn(async () => undefined)
  const screen = effectScope()
  const record = screen.run(() => useRecord({ load, held: () => ({}) }))
  screen.stop()
  expect(await record?.refresh()).toBe(false)
  expect(load).toHaveBeenCalledTimes(1)
})

it('shows what the list knew until the record is there, but lets nobody act on it', async () => {
  let refuse = () => {}
  const answer = new Promise<never>((_, reject) => (refuse = () => reject(new Error('refused'))))
  const record = effectScope().run(() =>
    useRecord({
      load: () => answer,
      held: (): { name: string } | undefined => undefined,
      known: () => ({ name: 'listed' }),
    }),
  )
  expect([record?.shown?.name, record?.held]).toEqual(['listed', undefined])
  refuse()
  await vi.waitFor(() => expect(record?.state).toBe(LoadState.failed))
  expect([record?.shown?.name, record?.held]).toEqual(['listed', undefined])
})
