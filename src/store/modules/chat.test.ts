import { afterEach, beforeEach, expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { LocalStore } from '@/util/localStore'
import { signInAs, useTestStore } from '@/testing/testStore'
import { ChatConnection } from '@/platform/chat/client'
import { useAppStore } from './app'
import { useChatStore } from './chat'
import { useTinodeStore } from './tinodeStore'

const server = useLocalServer()
useTestStore()

let id: string
beforeEach(async () => {
  id = (await signInAs('driver', server)).id
})
afterEach(() => {
  ChatConnection.client = undefined
})

const account = { userID: 'usrOwn', userName: '李大勇', userAccount: '13800000007', pwd: 'aB3dE5gH' }

it('distinguishes a missing chat account from a failed request, and shows no message for either', async () => {
  const chat = useChatStore()
  await expect(chat.fetchTinodeAccount()).rejects.toThrow('no account')
  expect(chat.getTinodeAccount).toBeUndefined()

  await chat.createTinodeAccount({ data: account })
  await chat.fetchTinodeAccount()
  expect(chat.getTinodeAccount).toEqual(account)

  server.fail({ path: '/api/v1/im-accounts', message: 'not found' })
  await expect(chat.fetchTinodeAccount()).rejects.not.toThrow('no account')
  expect(useAppStore().snackbar.visible).toBe(false)
})

it('does not store the chat passwords of other users', async () => {
  const chat = useChatStore()
  await chat.createTinodeAccount({ data: account })
  const { userID, userName, userAccount } = account
  const peers = await chat.fetchTinodeAccountByUsers({ data: { userOIDs: [id, 'without-account'] } })
  expect([peers, chat.getTinodeUsersAccountList]).toEqual([[{ userID, userName, userAccount }], peers])

  await signInAs('customer', server)
  await chat.createTinodeAccount({ data: account })
  await signInAs('driver', server)
  await chat.fetchTinodeAccountByOrder({ data: { taskID: 'task0001' } })
  expect(chat.getTinodeOrderAccountList).toEqual(peers)
})

it('lists the conversations except hidden ones without unread messages, and rejects without a connection', async () => {
  const chat = useChatStore()
  await expect(chat.fetchTopicList2()).rejects.toThrow()
  await chat.fetchOnlineList()
  expect(chat.getOnlineList).toEqual([])

  const topics = [{ topic: 'usrAnna', unread: 2 }, { topic: 'usrBen' }, { topic: 'grpSite' }]
  const onlineList = ['usrBen']
  ChatConnection.client = {
    connected: true,
    userID: 'usrOwn',
    onlineList,
    fetchTopicList: async () => topics,
  }
  LocalStore.set('usrOwnremoveChatList', '["usrAnna","usrBen"]')
  await chat.fetchTopicList2()
  await chat.fetchOnlineList()
  expect(chat.getTopicList.map(({ topic }) => topic)).toEqual(['usrAnna', 'grpSite'])
  expect(chat.getOnlineList).toEqual(['usrBen'])
})

it('appends a page of contacts and keeps the total of the first page', async () => {
  const chat = useChatStore()
  await chat.fetchContactsForRefresh({ data: { limit: 2 } })
  const total = chat.getContactsTotal
  server.world.users.rows.splice(30, 1)
  await chat.fetchContactsForAppend({ data: { skip: 2, limit: 2 } })
  expect(new Set(chat.getContacts.map((contact) => contact.id)).size).toBe(4)
  expect(chat.getContactsTotal).toBe(total)

  await chat.fetchAllContacts({ data: { limit: 1 } })
  expect(chat.getContacts).toHaveLength(1)
  expect(chat.getContactsTotal).not.toBe(total)
})

it('caches received messages by conversation in order of arrival, and ignores the history of an unknown one', () => {
  const cache = useTinodeStore()
  const message = (seq: number) => ({ seq, from: 'usrAnna', ts: '', content: '好的' })
  cache.storeAllTinodeMsg({ id: 'unknown', value: [message(1)] })
  cache.storeOneTinodeMsg({ id: 'grpSite', msg: message(2) })
  cache.storeOneTinodeMsg({ id: 'grpSite', msg: message(1) })
  expect(cache.getTinodeStore).toEqual([{ id: 'grpSite', value: [message(2), message(1)] }])
})
