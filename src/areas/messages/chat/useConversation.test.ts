import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { funcInitTinode } from '@/flow/chat/steps'
import { useTestStore } from '@/testing/testStore'
import { alertUser } from '@/ui/alert'
import { useConversation } from './useConversation'

vi.mock('@/ui/alert')
vi.mock('@/flow/chat/steps')
useTestStore()

it.each([
  ['says that the conversation cannot start if the chat server is unreachable', false],
  ['says nothing if the user has left while the app was connecting to the chat server', true],
])('%s', async (_, hasLeft) => {
  vi.mocked(alertUser).mockClear()
  let endConnecting = () => {}
  vi.mocked(funcInitTinode).mockReturnValueOnce(new Promise((resolve) => (endConnecting = resolve)))
  const screen = { openRoute: vi.fn(), goBack: vi.fn() }
  const setup = () => ({ conversation: useConversation(screen, { name: '李大勇', topicID: 'usrA' }) })
  const page = mount(defineComponent({ setup, render: () => null }))
  const { started } = page.vm.conversation
  if (hasLeft) page.unmount()
  endConnecting()
  expect(await started).toBe(false)
  expect(alertUser).toHaveBeenCalledTimes(hasLeft ? 0 : 1)
})
