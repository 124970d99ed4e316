import { effectScope, nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { isConnectionPoor } from '@/store/requests/connectionStatus'
import { trackChange } from '@/store/requests/inFlight'
import { RequestError } from '@/store/requests/requestError'
import { beginSession } from '@/store/session/session'
import { useCachedRef } from './useCachedRef'
import { useLiveData } from './useLiveData'

it('starts with the data of the last visit, but only in the same session', () => {
  const getCached = () => useCachedRef<{ state: string }>('work')
  getCached().value = { state: 'on the way' }
  const open = () =>
    effectScope().run(() => useLiveData(() => new Promise<never>(() => undefined), getCached()).shown.value)
  expect(open()).toEqual({ state: 'on the way' })
  beginSession()
  expect(open()).toBeUndefined()
})

it('shows an accepted change until a request that was sent later has loaded all data', async () => {
  const responses: ((state: string) => void)[] = []
  const load = () => new Promise<{ state: string }>((resolve) => responses.push((state) => resolve({ state })))
  const respond = async (state: string) => {
    responses.shift()?.(state)
    await new Promise((resolve) => setTimeout(resolve))
  }
  const scope = effectScope()
  const work = scope.run(() => useLiveData(load))
  await respond('on the way')
  void work?.refresh()
  work?.applyChange((shown) => ({ ...shown, state: 'unloading' }))
  void work?.update()
  expect(work?.shown.value).toEqual({ state: 'unloading' })
  await respond('on the way')
  expect(work?.shown.value).toEqual({ state: 'unloading' })
  await respond('returning')
  expect(work?.shown.value).toEqual({ state: 'returning' })
  scope.stop()
})

it('reloads when a change that was still running has finished', async () => {
  const flush = () => new Promise((resolve) => setTimeout(resolve))
  let state = 'ready'
  let finish = () => {}
  trackChange(new Promise<void>((resolve) => (finish = resolve)))
  const scope = effectScope()
  const work = scope.run(() => useLiveData(() => Promise.resolve({ state })))
  await flush()
  state = 'off duty'
  finish()
  await vi.waitFor(() => expect(work?.shown.value).toEqual({ state: 'off duty' }))
  scope.stop()
})

it('keeps the old value of a part that fails to load, and reports the failure', async () => {
  let request = () => Promise.resolve('new')
  const scope = effectScope()
  const work = scope.run(() => useLiveData(async (part) => ({ queue: await part(request(), 'old') })))
  expect([await work?.refresh(), work?.shown.value]).toEqual([true, { queue: 'new' }])
  request = () => Promise.reject(new RequestError('out of order', 'car:'))
  expect([await work?.refresh(), work?.shown.value]).toEqual([false, { queue: 'old' }])
  scope.stop()
})

it('reloads after a failure as soon as the connection is good again', async () => {
  const load = vi.fn(() => Promise.resolve({}))
  load.mockRejectedValueOnce(new RequestError('Network Error', 'car:'))
  const scope = effectScope()
  const work = scope.run(() => useLiveData(load))
  const improveConnection = async () => {
    isConnectionPoor.value = true
    await nextTick()
    isConnectionPoor.value = false
    await nextTick()
  }
  await work?.refresh()
  await improveConnection()
  expect(load).toHaveBeenCalledTimes(2)
  await work?.refresh()
  // On a slow connection, the notice may come and go although all data has loaded.
  await improveConnection()
  expect(load).toHaveBeenCalledTimes(2)
  scope.stop()
})
