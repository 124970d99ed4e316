import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useShell } from '@/testing/shell'
import { useParamStore } from './param'

const server = useLocalServer()
useShell()

it('keeps the built-in booking periods until the tenant sets its own', async () => {
  const param = useParamStore()
  await signInAs('customer', server)
  await param.fetchBaseParams()
  expect(param.getParamOrderBookDurationTime.map(({ name }) => name)).toEqual(['全天', '上午', '下午', '晚上'])

  const night = [{ name: '夜间', value: { start: 72000, end: 100800 } }]
  server.world.configs.add({ code: 'order', key: 'order-book-duration-time', value: night })
  await param.fetchParamOrderBookDurationTime()
  expect(param.getParamOrderBookDurationTime).toEqual(night)
})

it('has no cancel reasons as long as the tenant names none', async () => {
  const param = useParamStore()
  await signInAs('scheduler', server)
  server.world.configs.clear()
  await param.fetchConfigOrderCancelScheduleReasons()
  expect(param.getConfigOrderCancelScheduleReasons).toBeUndefined()
})
