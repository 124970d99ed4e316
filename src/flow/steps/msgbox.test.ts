import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import type { DemoRole } from '@devserver/accounts'
import { useLocalServer } from '@devserver/testing'
import { AppBus } from '@/store/appBus'
import { useAppStore } from '@/store/modules/app'
import { useChatStore } from '@/store/modules/chat'
import { useMessageStore } from '@/store/modules/message'
import { isConnectionPoor } from '@/store/requests/connectionStatus'
import { useEdition } from '@/testing/edition'
import { recordSpeech, usePhone } from '@/testing/phone'
import { signInAs, useTestStore } from '@/testing/testStore'
import { funcCreateBottomsByRoles, funcSetTimer } from './app'
import { funcFetchMsgForBoxBadge, setMessageBoxBadge } from './msgbox'

useTestStore()
const server = useLocalServer()
let userID: string

beforeEach(() => signInWithNavigation('driver'))

async function signInWithNavigation(role: DemoRole) {
  userID = (await signInAs(role, server)).id
  await funcCreateBottomsByRoles(AppBus.vm)
}

function getUserMessages() {
  return server.world.messages.rows.filter(({ receiverID }) => receiverID === userID)
}

it('announces new messages only if the unread count has increased', async () => {
  const spokenTexts = recordSpeech()
  const poll = async (readCount: number) => {
    getUserMessages().forEach((message, index) => (message.state = index < readCount ? 'ptms_processed' : 'ptms_new'))
    await funcFetchMsgForBoxBadge(AppBus.vm, undefined, true)
    return spokenTexts.splice(0)
  }
  expect(await poll(1)).toEqual(['您有新消息, 请在消息页面查看'])
  expect(await poll(1)).toEqual([])
  expect(await poll(2)).toEqual([])
  expect(await poll(0)).toHaveLength(1)
})

it("sends no request and clears the phone's badge for a role without a message box", async () => {
  const phone = usePhone({ badge: 3 })
  const spokenTexts = recordSpeech()
  await signInWithNavigation('boss')
  await funcFetchMsgForBoxBadge(AppBus.vm, undefined, true)
  expect([server.requests(), spokenTexts, phone.state.badge]).toEqual([[], [], 0])
})

/** Starts polling. Returns a function that lets time pass. */
async function startPolling() {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  await funcSetTimer(AppBus.vm)
  // The timer skips a poll while the previous one is still running.
  return async (time: number) => {
    await flushPromises()
    vi.advanceTimersByTime(time)
  }
}

it('polls the unread count on phones without push messages, but never sends overlapping requests', async () => {
  const phone = usePhone()
  const wait = await startPolling()
  await wait(10_000)
  await vi.waitFor(() => expect(phone.calls).toMatchObject([{ method: 'push.registrationId' }]))
  expect(server.requests()).toEqual([])

  phone.fail('push.registrationId')
  await wait(20_000)
  await vi.waitFor(() => expect(useMessageStore().getMessageUnreadNum).toBeGreaterThan(0))
  expect(server.requests()).toHaveLength(1)
  await wait(10_000)
  await vi.waitFor(() => expect(server.requests()).toHaveLength(2))
})

it('notices a good connection on phones with push messages too, and for users without a message box', async () => {
  usePhone()
  await signInWithNavigation('boss')
  const wait = await startPolling()
  isConnectionPoor.value = true
  await wait(10_000)
  await vi.waitFor(() => expect(isConnectionPoor.value).toBe(false))
})

it("shows the number of unread messages and chats on the message button and the app's icon", async () => {
  const phone = usePhone()
  useChatStore().topicList = [{ topic: 'usr1', unread: 2 }, { topic: 'usr2' }]
  await funcFetchMsgForBoxBadge(AppBus.vm)
  const unread = getUserMessages().filter(({ state }) => state === 'ptms_new').length
  await vi.waitFor(() => expect(phone.state.badge).toBe(unread + 2))
  const button = useAppStore().getBottomNavButtons.find(({ name }) => name === '消息')
  expect(button?.tips).toBe(unread + 2)

  useChatStore().topicList = [{ topic: 'usr1', unread: 120 }]
  setMessageBoxBadge(AppBus.vm)
  expect(phone.state.badge).toBe(unread + 120)
  expect(button?.tips).toBe('...')
})

it('shows no error if a request gets no response, because polling repeats it', async () => {
  server.fail({ path: '/ibase/api/v1/prd-task-msg/user-message', lost: true, times: 1 })
  await funcFetchMsgForBoxBadge(AppBus.vm, undefined, true)
  expect(useAppStore().getSnackBar.visible).toBe(false)
})

it('sends no request in an edition without a message box', async () => {
  useEdition('zel')
  await funcFetchMsgForBoxBadge(AppBus.vm)
  expect(server.requests()).toEqual([])
})
