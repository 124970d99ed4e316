import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { funcCreateBottomsByRoles } from '@/flow/steps/app'
import { AppBus } from '@/store/appBus'
import { useMessageStore } from '@/store/modules/message'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroMessageBox from './KroMessageBox.vue'

const server = useLocalServer()
useTestStore()

it('updates the unread count when back online, if the response to marking all messages as read was lost', async () => {
  const { id } = await signInAs('driver', server)
  await funcCreateBottomsByRoles(AppBus.vm)
  const page = mount(KroMessageBox)
  const messages = useMessageStore()
  await expect.poll(() => messages.getMessageUnreadNum).toBeGreaterThan(0)

  // The list and the count are each requested twice.
  server.fail({ path: pathOf('PRD_TASK_MSG_USER_MESSAGE_URL'), lost: true, times: 4 })
  server.fail({ path: pathOf('PRD_TASK_MSG_BATCH_IGNORE_USER_URL'), lost: true, processed: true })
  await expect(messages.batchProcessMsg({ id })).rejects.toThrow('Network Error')
  const reconnect = () => window.dispatchEvent(new Event('online'))
  await expect.poll(() => reconnect() && messages.getMessageUnreadNum).toBe(0)
  page.unmount()
})
