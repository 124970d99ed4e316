import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { trackChange } from '@/store/requests/inFlight'
import { RequestError } from '@/store/requests/requestError'
import { beginSession } from '@/store/session/session'
import { useSessionCache } from './useSessionCache'
import { useLiveData } from './useLiveData'

it('starts with the data of the last visit, but only in the same session', () => {
  const last = () => useSessionCache<{ state: string }>('work')
  last().value = { state: 'on the way' }
  const open = () => effectScope().run(() => useLiveData(() => new Promise<never>(() => undefined), last()).shown.value)
  expect(open()).toEqual({ state: 'on the way' })
  beginSession()
  expect(open()).toBeUndefined()
})

it('shows an accepted change until a request that was sent later has loaded all data', async () => {
  const answers: ((state: string) => void)[] = []
  const load = () => new Promise<{ state: string }>((resolve) => answers.push((state) => resolve({ state })))
  const answer = async (state: string) => {
    answers.shift()?.(state)
    await new Promise((resolve) => setTimeout(resolve))
  }
  const scope = effectScope()
  const work = scope.run(() => useLiveData(load))
  await answer('on the way')
  void work?.refresh()
  work?.applyChange((shown) => ({ ...shown, state: 'unloading' }))
  void work?.update()
  expect(work?.shown.value).toEqual({ state: 'unloading' })
  await answer('on the way')
  expect(work?.shown.value).toEqual({ state: 'unloading' })
  await answer('returning')
  expect(work?.shown.value).toEqual({ state: 'returning' })
  scope.stop()
})

it('reloads when a change that was still running has finished', async () => {
  const settled = () => new Promise((resolve) => setTimeout(resolve))
  let state = 'ready'
  let finish = () => {}
  trackChange(new Promise<void>((resolve) => (finish = resolve)))
  const scope = effectScope()
  const work = scope.run(() => useLiveData(() => Promise.resolve({ state })))
  await settled()
  state = 'off duty'
  finish()
  await vi.waitFor(() => expect(work?.shown.value).toEqual({ state: 'off duty' }))
  scope.stop()
})

it('keeps the old value of a part that fails to load, and reports the failure', async () => {
  let ask = () => Promise.resolve('new')
  const scope = effectScope()
  const work = scope.run(() => useLiveData(async (part) => ({ queue: await part(ask(), 'old') })))
  expect([await work?.refresh(), work?.shown.value]).toEqual([true, { queue: 'new' }])
  ask = () => Promise.reject(new RequestError('out of order', 'car:'))
  expect([await work?.refresh(), work?.shown.value]).toEqual([false, { queue: 'old' }])
  scope.stop()
})
