import { createServer, type Server } from 'node:http'
import type { AddressInfo, Socket } from 'node:net'
import type { TopicMessage } from 'tinode-sdk'
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { WebSocket, WebSocketServer } from 'ws'
import { acceptChat } from '@devserver/chat/sockets'
import { useLocalServer } from '@devserver/testing'
import { Settings } from '@/config/settings'
import { connectToServer, createChatAccount } from '@/platform/chat/connect'
import { AppBus } from '@/store/appBus'
import { ChatConnection, hiddenTopics } from '@/platform/chat/client'
import { endSession } from '@/store/session/endSession'
import { useChatStore } from '@/store/modules/chat'
import { Abandoned } from '@/store/requests/context'
import { useEdition } from '@/testing/edition'
import { usePhone } from '@/testing/phone'
import { signInAs, useTestStore } from '@/testing/testStore'
import { DebugLog } from '@/util/debugLog'
import { LocalStore } from '@/util/localStore'
import { randomString } from '@/util/randomString'
import { funcCreateBottomsByRoles } from '../steps/app'
import { funcFetchMsgForBoxBadge } from '../steps/msgbox'
import { funcInitTinode, funcLogoutTinode } from './steps'
import { chatAPI } from './connection'
import {
  createGroupTopic,
  fetchMembers,
  fetchMessages,
  fetchTopicList,
  sendPicMessage,
  sendTextMessage,
} from './conversations'

const server = useLocalServer()
useTestStore()

// The WebSocket of the test environment never reports that it is open.
vi.stubGlobal('WebSocket', WebSocket)

let chatServer: Server
const connections = new Set<Socket>()
const { chat } = Settings
beforeEach(async () => {
  useEdition('Dev')
  chatServer = createServer()
  chatServer.on('connection', (socket: Socket) => connections.add(socket))
  chatServer.on('upgrade', (request, socket, head) => acceptChat(request, socket, head, () => server.world))
  await new Promise<void>((resolve) => chatServer.listen(0, '127.0.0.1', resolve))
  const { port } = chatServer.address() as AddressInfo
  Object.assign(Settings, { chat: { ...chat, devAddress: `127.0.0.1:${port}` } })
  await signInAs('driver', server)
})
afterEach(() => {
  ChatConnection.leave?.()
  cutConnections()
  chatServer.close()
  Object.assign(Settings, { chat })
})

function cutConnections(): void {
  connections.forEach((socket) => socket.destroy())
  connections.clear()
}

/** Creates a chat account for another user and signs in with it. */
async function signInOtherUser(name: string) {
  const tinode = await connectToServer('test', 'web')
  onTestFinished(() => tinode.disconnect())
  await createChatAccount(tinode, `kro${name}`, name, 'secret')
  await tinode.getMeTopic().subscribe()
  return { tinode, id: tinode.getCurrentUserID() ?? '' }
}

function signIn(): Promise<void> {
  return funcInitTinode(AppBus.vm)
}

it('creates a chat account at the first sign-in and reuses it later', async () => {
  const phone = usePhone()
  const log = vi.spyOn(DebugLog, 'log')
  await signIn()
  const first = chatAPI.tinodeAccount
  expect(first).toMatchObject({ userAccount: AppBus.vm.getUserInfo()?.mobileNo, userName: '李大勇' })
  expect(LocalStore.get('tinodeID')).toBe(first?.userID)
  expect(phone.state.tags).toContain(first?.userID)

  await funcLogoutTinode(AppBus.vm)
  expect(ChatConnection.client).toBeUndefined()
  await signIn()
  expect(chatAPI.tinodeAccount).toEqual(first)
  expect(phone.calls.filter(({ method }) => method === 'push.setTags')).toHaveLength(1)
  expect(log).toHaveBeenLastCalledWith('已有账号，登录成功')
  expect(JSON.stringify(log.mock.calls) + JSON.stringify(localStorage)).not.toContain(first?.pwd)
})

it('deletes a new account if its password could not be saved', async () => {
  server.fail({ path: '/api/v1/im-accounts', method: 'POST', message: 'full', times: 1 })
  await signIn()
  expect(ChatConnection.client).toBeUndefined()
  await signIn()
  expect(ChatConnection.client?.connected).toBe(true)
})

it('sends texts and pictures to another user, who loads them page by page', async () => {
  await signIn()
  const anna = await signInOtherUser('Anna')
  if (!chatAPI.tinode || !chatAPI.tinodeAccount) throw new Error('not signed in')
  const conversation = chatAPI.tinode.getTopic(anna.id)
  for (let truck = 1; truck <= 12; truck += 1) await sendTextMessage(conversation, `第${truck}车 *重要*`)

  const annasConversation = anna.tinode.getTopic(chatAPI.tinodeAccount.userID)
  const received: TopicMessage[] = []
  annasConversation.onData = (message) => message?.from && received.push(message)
  await fetchMessages(annasConversation, 10)
  expect(received).toHaveLength(10)
  await fetchMessages(annasConversation, 10, { before: 3 })
  expect(received.map(({ seq }) => seq).sort((a, b) => a - b)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12])
  expect(received.find(({ seq }) => seq === 12)).toMatchObject({
    content: '第12车 *重要*',
    from: chatAPI.tinodeAccount.userID,
  })

  await sendPicMessage(conversation, 'AAAA')
  await vi.waitFor(() => expect(received).toHaveLength(13))
  expect(received[12]?.head).toBeUndefined()
  expect(received[12]?.content).toMatchObject({
    head: { mime: 'text/x-drafty' },
    content: { ent: [{ data: { mime: 'image/jpeg', val: 'AAAA' } }] },
  })

  await anna.tinode.delCurrentUser(true)
  await expect(sendTextMessage(conversation, '收到')).rejects.toThrow('did not go out')
})

it('extends the timeout of a text that is sent after a picture', async () => {
  await signIn()
  const anna = await signInOtherUser('Anna')
  if (!chatAPI.tinode || !chatAPI.tinodeAccount) throw new Error('not signed in')
  const conversation = chatAPI.tinode.getTopic(anna.id)
  await conversation.subscribe()
  await anna.tinode.getTopic(chatAPI.tinodeAccount.userID).subscribe()
  connections.forEach((socket) => socket.pause())
  const picture = sendPicMessage(conversation, 'AAAA')
  await new Promise((resolve) => setTimeout(resolve, 200))
  const sent = Promise.all([picture, sendTextMessage(conversation, '看照片')])
  sent.catch(() => undefined)
  // The chat library's own timeout is five seconds.
  await new Promise((resolve) => setTimeout(resolve, 7000))
  connections.forEach((socket) => socket.resume())
  expect(await sent).toMatchObject([{ code: 202 }, { code: 202 }])
})

it('tracks who is online, shows a hidden conversation again when it gets a message, and clears everything at sign-out', async () => {
  await signIn()
  const store = useChatStore()
  const anna = await signInOtherUser('Anna')
  const ben = await signInOtherUser('Ben')
  const userID = chatAPI.tinodeAccount?.userID ?? ''
  const conversations = [anna, ben].map(({ tinode }) => tinode.getTopic(userID))
  await Promise.all(conversations.map((conversation) => conversation.subscribe()))
  await vi.waitFor(() => expect([...store.getOnlineList].sort()).toEqual([anna.id, ben.id]))
  await expect(createGroupTopic(anna.tinode, [userID, 'usrGone'], '三号楼')).rejects.toThrow('未能邀请全部成员')
  await vi.waitFor(async () => expect(await fetchTopicList(anna.tinode.getMeTopic())).toHaveLength(1))
  const group = await createGroupTopic(anna.tinode, [userID], '三号楼')
  expect(await fetchMembers(group)).toHaveLength(2)

  LocalStore.set(`${userID}removeChatList`, JSON.stringify([anna.id, ben.id, 'grpOther']))
  await sendTextMessage(group, '开盘')
  await vi.waitFor(() => expect(store.getTopicList).toMatchObject([{ public: { fn: '三号楼' }, unread: 1 }]))
  if (conversations[0]) await sendTextMessage(conversations[0], '到了')
  await vi.waitFor(() => expect(store.getTopicList).toHaveLength(2))
  expect(hiddenTopics(userID)).toEqual([ben.id, 'grpOther'])

  // Both users reconnect. Each is listed only once, and the last one to reconnect comes last.
  for (const { tinode } of [ben, anna]) {
    await tinode.getMeTopic().leave()
    await tinode.getMeTopic().subscribe()
  }
  await vi.waitFor(() => expect(store.getOnlineList).toEqual([ben.id, anna.id]))
  // Ben goes offline while the user is disconnected, and Anna after the user has reconnected.
  chatAPI.tinode?.disconnect()
  ben.tinode.disconnect()
  await vi.waitFor(() => expect(store.getOnlineList).toEqual([anna.id]))
  anna.tinode.disconnect()
  await vi.waitFor(() => expect(store.getOnlineList).toEqual([]))

  await funcLogoutTinode(AppBus.vm)
  expect([store.getOnlineList, store.getTopicList, chatAPI.onlineList, chatAPI.topicList]).toEqual([[], [], [], []])
})

it('reconnects after the connection is lost, but not after the user has signed out', async () => {
  const log = vi.spyOn(DebugLog, 'log')
  await signIn()
  const first = chatAPI.tinode
  cutConnections()
  await vi.waitFor(() => expect(chatAPI.tinode).not.toBe(first))
  await vi.waitFor(() => expect(chatAPI.isOpen).toBe(true))
  await vi.waitFor(() => expect(log).toHaveBeenLastCalledWith('断线重连'))

  // The user signs out while the app reconnects.
  const second = chatAPI.tinode
  const reconnect = second?.onDisconnect
  Object.assign(second ?? {}, {
    onDisconnect() {
      reconnect?.()
      endSession()
    },
  })
  cutConnections()
  await vi.waitFor(() => expect(connections.size).toBe(1))
  await vi.waitFor(() => expect([...connections].every(({ destroyed }) => destroyed)).toBe(true))
  expect(ChatConnection.client).toBeUndefined()
})

it('cancels the chat sign-in if the user signs out while it is pending', async () => {
  await signIn()
  const firstUserID = chatAPI.tinodeAccount?.userID
  await funcLogoutTinode(AppBus.vm)
  const send = vi.spyOn(WebSocket.prototype, 'send')
  onTestFinished(() => send.mockRestore())
  const pendingSignIn = signIn()
  await vi.waitFor(() => expect(send.mock.calls.some(([message]) => String(message).includes('"login"'))).toBe(true))
  endSession()
  await pendingSignIn.catch((error) => expect(error).toBeInstanceOf(Abandoned))
  await vi.waitFor(() => expect([...connections].every(({ destroyed }) => destroyed)).toBe(true))
  expect([ChatConnection.client, chatAPI.tinodeAccount]).toEqual([undefined, undefined])

  await signInAs('scheduler', server)
  await signIn()
  expect(chatAPI.tinodeAccount?.userID).not.toBe(firstUserID)
})

it('replaces a connection that no longer responds although it was never closed', async () => {
  await signIn()
  const first = chatAPI.tinode
  await signIn()
  expect(chatAPI.tinode).toBe(first)
  connections.forEach((socket) => socket.pause())
  await signIn()
  expect(chatAPI.tinode).not.toBe(first)
  expect(ChatConnection.client?.connected).toBe(true)
})

it('stops connecting after a timeout, so that the user can try again', async () => {
  const [accept] = chatServer.listeners('upgrade') as ((...call: unknown[]) => void)[]
  const hang = vi.fn()
  chatServer.removeAllListeners('upgrade').on('upgrade', hang)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const pendingSignIn = signIn()
  await vi.waitFor(() => expect(hang).toHaveBeenCalled())
  vi.advanceTimersByTime(10_000)
  vi.useRealTimers()
  await pendingSignIn
  expect(ChatConnection.client).toBeUndefined()

  chatServer.removeAllListeners('upgrade').on('upgrade', (...call) => accept?.(...call))
  await signIn()
  expect(ChatConnection.client?.connected).toBe(true)
})

it('logs which part of the sign-in failed', async () => {
  const log = vi.spyOn(DebugLog, 'log')
  const path = '/api/v1/im-accounts'
  server.fail({ path, method: 'GET', message: 'full', times: 1 })
  await signIn()
  expect(log).toHaveBeenLastCalledWith('获取用户信息错误')
  server.fail({ path, method: 'POST', message: 'full', times: 1 })
  await signIn()
  expect(log).toHaveBeenLastCalledWith('创建账号失败')
  await signInOtherUser(AppBus.vm.getUserInfo()?.mobileNo ?? '')
  await signIn()
  expect(log).toHaveBeenCalledWith('创建账号失败2')
})

it('tries to reconnect only once, without logging more errors, if the account cannot be loaded', async () => {
  await signIn()
  const log = vi.spyOn(DebugLog, 'log').mockClear()
  server.fail({ path: '/api/v1/im-accounts', message: 'full', times: 1 })
  cutConnections()
  // The failed request itself logs one line.
  await vi.waitFor(() => expect(log).toHaveBeenCalled())
  await vi.waitFor(() => expect([...connections].every(({ destroyed }) => destroyed)).toBe(true))
  expect([chatAPI.isOpen, log.mock.calls.length]).toEqual([false, 1])
  await signIn()
  expect(chatAPI.isOpen).toBe(true)
})

it('connects again when the unread messages are polled, and then shows the chats that were missed', async () => {
  await funcCreateBottomsByRoles(AppBus.vm)
  await signIn()
  const anna = await signInOtherUser('Anna')
  const conversation = anna.tinode.getTopic(chatAPI.tinodeAccount?.userID ?? '')
  await conversation.subscribe()
  const path = '/api/v1/im-accounts'
  server.fail({ path, lost: true, times: 1 })
  chatAPI.tinode?.disconnect()
  await vi.waitFor(() => expect(server.requests().filter((request) => request.path === path)).toHaveLength(2))
  await sendTextMessage(conversation, '到了')
  expect(useChatStore().getTopicList).toEqual([])

  await funcFetchMsgForBoxBadge(AppBus.vm)
  await vi.waitFor(() => expect(useChatStore().getTopicList).toMatchObject([{ topic: anna.id, unread: 1 }]))
})

it('tries to reconnect only once if the server closes every new connection', async () => {
  await signIn()
  const connected = vi.fn()
  chatServer.removeAllListeners('upgrade')
  chatServer.on('upgrade', (request, socket, head) =>
    new WebSocketServer({ noServer: true }).handleUpgrade(request, socket, head, (webSocket) => {
      connected()
      webSocket.close()
    }),
  )
  cutConnections()
  await vi.waitFor(() => expect(connected).toHaveBeenCalled())
  await new Promise((resolve) => setTimeout(resolve, 500))
  expect(connected).toHaveBeenCalledOnce()
})

it('does not connect in editions without a chat', async () => {
  useEdition('tavTest')
  await signIn()
  expect(connections.size).toBe(0)
})

it('generates passwords without characters that look alike', () => {
  const password = randomString(2000)
  expect(password).toMatch(/^[A-HJKMNP-TW-Za-fhijkmnprstwxyz2-8]{2000}$/)
  expect(new Set(password).size).toBe(48)
})
