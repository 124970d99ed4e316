import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, shallowRef } from 'vue'
import { RequestError } from '@/store/requests/requestError'
import { LoadState } from '../page/loadState'
import { bindToRecord, useRecord, type ShownRecord } from './useRecord'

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
  const begin = bindToRecord(
    record,
    ({ task }) => task,
  )(() => Promise.reject(new RequestError('Network Error', 'task:')))
  await expect(begin()).rejects.toThrow('Network Error')
  expect(record.held?.task.state).toBe('begun')
})

const LOST = new RequestError('Network Error', 'task:')
/** As LOST, but the store keeps no record that it could not read again. */
const GONE = new RequestError('Network Error', 'task:')
const REFUSED = new RequestError('refused', 'task:', { status: 400, statusText: '', data: { message: 'no' } })

it.each([
  ['is read again if its answer was lost', [LOST, undefined], 2],
  ['waits for its user if it was refused', [REFUSED, undefined], 1],
  ['stays as he has read it, though later news were lost', [undefined, LOST, undefined], 2],
  ['comes back if it went with the lost news', [undefined, GONE, undefined], 3],
])('once the line is back, a record %s', async (_, answers, reads) => {
  const left = [...answers]
  const task = shallowRef<object>()
  const load = vi.fn(async () => {
    const failure = left.shift()
    if (failure === GONE) task.value = undefined
    if (failure) throw failure
    task.value = {}
  })
  const records: ShownRecord<object>[] = []
  const setup = () => void records.push(useRecord({ load, held: () => task.value }))
  const screen = mount({ setup, render: () => null })
  onTestFinished(() => screen.unmount())
  await vi.waitFor(() => expect(records[0]?.state).not.toBe(LoadState.loading))
  if (!answers[0]) await records[0]?.refresh()
  window.dispatchEvent(new Event('online'))
  await new Promise((pass) => setTimeout(pass, 50))
  expect(load).toHaveBeenCalledTimes(reads)
})

it('leaves a minute to press 重试 after a question that has hung', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const load = vi.fn(() => new Promise((_, reject) => setTimeout(() => reject(LOST), 60_050)))
  const screen = mount({ setup: () => void useRecord({ load, held: () => undefined }), render: () => null })
  onTestFinished(() => screen.unmount())
  await vi.advanceTimersByTimeAsync(120_000)
  expect(load).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(100)
  expect(load).toHaveBeenCalledTimes(2)
})
