import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { Abandoned, leaveScreen } from '../requests/context'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useParamStore } from './param'

const server = useLocalServer()
useTestStore()

it('uses the built-in booking periods until the tenant sets its own, and leaves out those without times', async () => {
  const param = useParamStore()
  await signInAs('customer', server)
  await param.fetchBaseParams()
  expect(param.getParamOrderBookDurationTime.map(({ name }) => name)).toEqual(['全天', '上午', '下午', '晚上'])

  const night = [{ name: '夜间', value: { start: 72000, end: 100800 } }]
  const value = [...night, { name: '凌晨', value: null }]
  server.world.configs.add({ code: 'order', key: 'order-book-duration-time', value })
  await param.fetchParamOrderBookDurationTime()
  expect(param.getParamOrderBookDurationTime).toEqual(night)
})

it('abandons the request for booking periods if the user leaves the form', async () => {
  await signInAs('customer', server)
  const loading = useParamStore().fetchParamOrderBookDurationTime()
  leaveScreen()
  await expect(loading).rejects.toThrow(Abandoned)
})

it('has no reasons for cancelling a schedule if the tenant has not set any', async () => {
  const param = useParamStore()
  await signInAs('scheduler', server)
  server.world.configs.clear()
  await param.fetchConfigOrderCancelScheduleReasons()
  expect(param.getConfigOrderCancelScheduleReasons).toBeUndefined()
})
