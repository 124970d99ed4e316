import { expect, it, vi } from 'vitest'
import { effectScope, shallowRef } from 'vue'
import { RequestError } from '@/store/requests/requestError'
import { LoadState } from '../page/loadState'
import { onHeld, useRecord } from './useRecord'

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

it('shows how the record stands after an action that failed', async () => {
  const states = ['new', 'begun']
  const task = shallowRef({ state: '' })
  const load = async () => (task.value = { state: states.shift() ?? '' })
  const record = effectScope().run(() => useRecord({ load, held: () => ({ task: task.value }) }))
  if (!record) throw new Error('no record')
  const begin = onHeld(record, ({ task }) => task)(() => Promise.reject(new RequestError('Network Error', 'task:')))
  await expect(begin()).rejects.toThrow('Network Error')
  expect(record.held?.task.state).toBe('begun')
})
