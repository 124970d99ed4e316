import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { AppBus } from '@/store/appBus'
import { signInAs, useTestStore } from '@/testing/testStore'
import { EventNames } from '../eventNames'
import type { FlowStep } from '../types'
import { funcFetchAuthInfo } from './login'

useTestStore()
const server = useLocalServer()

it('returns the connection error if the rights fail to load, so that the error page can show it', async () => {
  await signInAs('driver', server)
  server.fail({ path: '/user/api/v1/current-token-user', lost: true })
  const step = { id: EventNames.eFetchAuthInfo, params: {} } as FlowStep
  await funcFetchAuthInfo(AppBus.vm, [step])
  expect(step.params.failure).toMatchObject({ message: 'Network Error', hasNoServiceResponse: true })
})
