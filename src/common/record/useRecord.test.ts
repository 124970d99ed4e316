import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, shallowRef } from 'vue'
import { restoreDraftParts } from '@/app/useDraft'
import { trackChange } from '@/store/requests/inFlight'
import { RequestError } from '@/store/requests/requestError'
import { useTestStore } from '@/testing/testStore'
import { LoadState } from '../page/loadState'
import { confirmUnchanged } from './confirmUnchanged'
import { bindToRecord, useRecord, type ShownRecord } from './useRecord'

useTestStore()

const NO_RESPONSE = new RequestError('Network Error', 'task:')

it('after a restart, changes since the user saw the record count as unseen, even if the first load fails', async () => {
  restoreDraftParts({ record: { volume: 96, input: '' } }, { isSilent: true })
  const screen = effectScope()
  onTestFinished(() => screen.stop())
  const task = shallowRef<{ volume: number; input: string }>()
  const load = vi.fn(async () => void (task.value = { volume: 960, input: '' }))
  load.mockRejectedValueOnce(NO_RESPONSE)
  const record = screen.run(() => useRecord({ load, current: () => task.value }))
  await expect.poll(() => record?.state).toBe(LoadState.failed)
  await record?.refresh()
  expect(record?.getSeen?.(({ volume }) => volume)).toMatchObject({ volume: 96 })
  // The user's own input is not a change by another user.
  if (task.value) task.value.input = '泵车2'
  expect(record?.getSeen?.(({ input }) => input)).toBe(task.value)
})

it('does not reload the record after the user has left its screen', async () => {
  const load = vi.fn(async () => undefined)
  const screen = effectScope()
  const record = screen.run(() => useRecord({ load, current: () => ({}) }))
  screen.stop()
  expect(await record?.refresh()).toBe(false)
  expect(load).toHaveBeenCalledTimes(1)
})

it('shows the fields from the list until the record has loaded, but allows no actions on them', async () => {
  let rejectRequest = () => {}
  const response = new Promise<never>((_, reject) => (rejectRequest = () => reject(new Error('refused'))))
  const record = effectScope().run(() =>
    useRecord({
      load: () => response,
      current: (): { name: string } | undefined => undefined,
      preview: () => ({ name: 'listed' }),
    }),
  )
  expect([record?.shown?.name, record?.current]).toEqual(['listed', undefined])
  rejectRequest()
  await vi.waitFor(() => expect(record?.state).toBe(LoadState.failed))
  expect([record?.shown?.name, record?.current]).toEqual(['listed', undefined])
})

it('reloads the record after a failed action', async () => {
  const states = ['new', 'begun']
  const task = shallowRef({ state: '' })
  const load = async () => (task.value = { state: states.shift() ?? '' })
  const record = effectScope().run(() => useRecord({ load, current: () => ({ task: task.value }) }))
  if (!record) throw new Error('no record')
  const startTask = bindToRecord(
    record,
    ({ task }) => task,
  )(() => Promise.reject(new RequestError('Network Error', 'task:')))
  await expect(startTask()).rejects.toThrow('Network Error')
  expect(record.current?.task.state).toBe('begun')
})

/** Like `NO_RESPONSE`, but the store has also removed the record. */
const REMOVED = new RequestError('Network Error', 'task:')
const REJECTED = new RequestError('refused', 'task:', { status: 400, statusText: '', data: { message: 'no' } })

it.each([
  ['is requested again if there was no response', [NO_RESPONSE, undefined], 2],
  ['is not requested again if the service has rejected the request', [REJECTED, undefined], 1],
  ['is not requested again if only a later refresh got no response', [undefined, NO_RESPONSE, undefined], 2],
  ['is requested again if the failed refresh has removed it from the store', [undefined, REMOVED, undefined], 3],
])('when the device is back online, a record %s', async (_, results, requestCount) => {
  const nextResults = [...results]
  const task = shallowRef<object>()
  const load = vi.fn(async () => {
    const failure = nextResults.shift()
    if (failure === REMOVED) task.value = undefined
    if (failure) throw failure
    task.value = {}
  })
  const records: ShownRecord<object>[] = []
  const setup = () => void records.push(useRecord({ load, current: () => task.value }))
  const screen = mount({ setup, render: () => null })
  onTestFinished(() => screen.unmount())
  await vi.waitFor(() => expect(records[0]?.state).not.toBe(LoadState.loading))
  if (!results[0]) await records[0]?.refresh()
  window.dispatchEvent(new Event('online'))
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(load).toHaveBeenCalledTimes(requestCount)
})

it('waits a minute after a timeout before it retries, so that the user has time to tap 重试', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const load = vi.fn(() => new Promise((_, reject) => setTimeout(() => reject(NO_RESPONSE), 60_050)))
  const screen = mount({ setup: () => void useRecord({ load, current: () => undefined }), render: () => null })
  onTestFinished(() => screen.unmount())
  await vi.advanceTimersByTimeAsync(120_000)
  expect(load).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(100)
  expect(load).toHaveBeenCalledTimes(2)
})

it.each([
  ['reloads the record, and keeps the one that the user saw', { volume: 96 }],
  ['does not look again for a record that does not exist', undefined],
])('after a break, %s', async (_, initial) => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const task = shallowRef(initial)
  const load = vi.fn(async () => undefined)
  let endEarlierChange = () => {}
  trackChange(new Promise<void>((resolve) => (endEarlierChange = resolve)))
  const records: ShownRecord<object>[] = []
  const setup = () => void records.push(useRecord({ load, current: () => task.value }))
  const screen = mount({ setup, render: () => null })
  onTestFinished(() => screen.unmount())
  load.mockImplementation(async () => void (task.value = { volume: 960 }))
  await vi.advanceTimersByTimeAsync(6 * 60_000)
  const getSeen = () => records[0]?.getSeen?.((seen) => seen)
  expect(getSeen()).toEqual(initial)
  expect(load).toHaveBeenCalledTimes(initial ? 2 : 1)
  // A change that was sent from another screen reloads the record without the user's request.
  endEarlierChange()
  await vi.advanceTimersByTimeAsync(100)
  if (initial) expect(getSeen()).toEqual(initial)
  // The user sees what a refresh loads that they have asked for.
  await records[0]?.refresh()
  expect(getSeen()).toBe(task.value)
})

it('does not report a user’s own change as a conflict if a reload in the background ends after it', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const task = shallowRef({ state: 'new' })
  const load = vi.fn(async () => undefined)
  const records: ShownRecord<{ state: string }>[] = []
  const setup = () => void records.push(useRecord({ load, current: () => task.value }))
  const screen = mount({ setup, render: () => null })
  onTestFinished(() => screen.unmount())
  let respond: () => void = () => undefined
  load.mockImplementationOnce(() => new Promise((resolve) => (respond = () => resolve(undefined))))
  await vi.advanceTimersByTimeAsync(6 * 60_000)
  const confirmAction = async () => records[0] && confirmUnchanged(records[0], '任务', (shown) => shown)
  expect(await confirmAction()).toBe(true)
  task.value = { state: 'begun' }
  respond()
  await vi.advanceTimersByTimeAsync(0)
  expect(await confirmAction()).toBe(true)
})
