import { expect, it } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import type { TaskMessage } from '@/store/records/message'
import { signInAs, useTestStore } from '@/testing/testStore'
import { actions } from './messageActions'

const server = useLocalServer()
useTestStore()

it('reloads the reports if the withdrawal of a request to change an order got no response', async () => {
  registerEvents(StepRegistry)
  await signInAs('customer', server)
  server.fail({ path: pathOf('PRD_TASK_CANCEL_CHANGE_URL'), lost: true })
  const message = { taskMsgID: 'report', subtaskID: 'change', taskID: 'order' } as TaskMessage
  expect(await actions.撤回变更(message)).toBe(true)
})
