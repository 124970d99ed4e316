import type { ServerResponse, Tinode } from 'tinode-sdk'
import { shallowReactive, watch } from 'vue'
import { connectToServer, createChatAccount, funcLoginTinode, isAlive } from '@/platform/chat/connect'
import type { AppVm } from '@/store/appBus'
import { ChatConnection, unhideTopic, type ChatTopic } from '@/platform/chat/client'
import { useChatStore } from '@/store/modules/chat'
import { Abandoned } from '@/store/requests/context'
import { currentSession } from '@/store/session/session'
import { DebugLog } from '@/util/debugLog'
import { LocalStore } from '@/util/localStore'
import { randomString } from '@/util/randomString'
import { funcSetJPushTags } from '../steps/jpush'
import { fetchTopicList } from './conversations'
import type { ChatAccount } from '@/store/records/chat'

/** The state of the app's only connection to the chat server. */
export const chatAPI = shallowReactive(createInitialState())

interface ChatState {
  tinode?: Tinode
  /** True while the app is connected and the user is signed in. */
  isOpen: boolean
  tinodeAccount?: ChatAccount
  topicList: ChatTopic[]
  /** Ids of the conversations that are online. The one that came online last is at the end. */
  onlineList: string[]
}

function createInitialState(): ChatState {
  return { tinode: undefined, isOpen: false, tinodeAccount: undefined, topicList: [], onlineList: [] }
}

/** Returns an empty list while the app is disconnected, because it's then unknown who is online. */
const getCurrentOnlineList = () => (chatAPI.isOpen ? chatAPI.onlineList : [])
watch(getCurrentOnlineList, () => void useChatStore().fetchOnlineList(), { flush: 'sync' })

let joining: Promise<void> | undefined
ChatConnection.leave = leaveChat

/** Signs in to the chat, unless the current connection still works. */
export async function joinChat(root: AppVm): Promise<void> {
  const { tinode, isOpen } = chatAPI
  // Also return if another connection has replaced this one during the check.
  if (isOpen && tinode && ((await isAlive(tinode)) || chatAPI.tinode !== tinode)) return
  chatAPI.isOpen = false
  await connect((newTinode) => signInToChat(root, newTinode))
}

/**
 * Reconnects after the connection was lost. It tries only once and ignores errors. `joinChat` can connect again later.
 */
async function reConnect(root: AppVm): Promise<void> {
  chatAPI.isOpen = false
  await connect((tinode) => resumeChat(root, tinode)).catch(() => undefined)
}

/** Opens a connection, or waits for the one that is already being opened. */
async function connect(onConnected: (tinode: Tinode) => Promise<void>): Promise<void> {
  joining ??= openConnection(onConnected)
  const current = joining
  await current.finally(() => {
    if (joining === current) joining = undefined
  })
}

async function openConnection(onConnected: (tinode: Tinode) => Promise<void>): Promise<void> {
  const session = currentSession()
  if (chatAPI.tinode) close(chatAPI.tinode)
  // These names only describe the client. They are the same in all editions and on all devices.
  const tinode = await connectToServer('test', 'web')
  if (session !== currentSession()) return tinode.disconnect()
  chatAPI.tinode = tinode
  try {
    await onConnected(tinode)
  } catch (error) {
    close(tinode)
    throw error
  }
}

/** Signs the user in. The first time, it creates a chat account. */
async function signInToChat(root: AppVm, tinode: Tinode): Promise<void> {
  const existingAccount = await logFailure('获取用户信息错误', fetchAccount(root))
  if (existingAccount) await signIn(tinode, existingAccount)
  await startChat(root, tinode, existingAccount ?? (await createAccount(root, tinode)))
  DebugLog.log(existingAccount ? '已有账号，登录成功' : '创建了账号，登录成功')
}

async function resumeChat(root: AppVm, tinode: Tinode): Promise<void> {
  const existingAccount = await fetchAccount(root)
  if (!existingAccount) return close(tinode)
  await signIn(tinode, existingAccount)
  await startChat(root, tinode, existingAccount)
  DebugLog.log('断线重连')
}

/** Logs the message if the promise rejects, and passes the error on to the caller. */
function logFailure<T>(message: string, promise: Promise<T>): Promise<T> {
  return promise.catch((error: unknown) => {
    DebugLog.log(message)
    throw error
  })
}

/** Signs out and clears the state of the chat. */
function leaveChat(): void {
  if (chatAPI.tinode) close(chatAPI.tinode)
  Object.assign(chatAPI, createInitialState())
  ChatConnection.client = undefined
  joining = undefined
  useChatStore().$reset()
}

/** Loads the conversations and who is online. After that, the server only reports changes. */
async function refreshTopicList(): Promise<ChatTopic[]> {
  const tinode = chatAPI.tinode
  if (!tinode) throw new Error('chat not connected')
  const topics = await fetchTopicList(tinode.getMeTopic())
  if (chatAPI.tinode !== tinode) throw new Abandoned()
  chatAPI.topicList = topics
  chatAPI.onlineList = topics.filter(({ online }) => online).map(({ topic }) => topic)
  return topics
}

async function fetchAccount(root: AppVm): Promise<ChatAccount | undefined> {
  try {
    await root.fetchTinodeAccount()
  } catch (error) {
    if (error instanceof Error && error.message === 'no account') return undefined
    throw error
  }
  const account = root.getTinodeAccount()
  return account && { ...account }
}

async function createAccount(root: AppVm, tinode: Tinode): Promise<ChatAccount> {
  const userAccount = root.getUserInfo()?.mobileNo ?? ''
  const userName = root.getUserName() ?? ''
  const pwd = randomString(8)
  const { params } = await logFailure(
    '创建账号失败2',
    createChatAccount(tinode, loginName({ userAccount }), userName, pwd),
  )
  const account = { userID: params?.user ?? '', userAccount, userName, pwd }
  try {
    await logFailure('创建账号失败', root.createTinodeAccount({ data: account }))
  } catch (error) {
    // The password wasn't saved, so delete the account. Its name must be free for the next attempt.
    await tinode.delCurrentUser(true).catch(() => undefined)
    throw error
  }
  return account
}

function signIn(tinode: Tinode, account: ChatAccount): Promise<ServerResponse> {
  return logFailure('登录失败', funcLoginTinode(tinode, loginName(account), account.pwd))
}

/** Returns the account's login name on the chat server. Elsewhere, accounts are identified by their mobile number. */
function loginName({ userAccount }: Pick<ChatAccount, 'userAccount'>): string {
  return `kro${userAccount}`
}

/** Makes the connection available to the store and the screens, unless the user has signed out meanwhile. */
async function startChat(root: AppVm, tinode: Tinode, account: ChatAccount): Promise<void> {
  if (chatAPI.tinode !== tinode) throw new Abandoned()
  chatAPI.tinodeAccount = account
  const isNew = LocalStore.get('tinodeID') !== account.userID
  LocalStore.set('tinodeID', account.userID)
  LocalStore.set('tinodeName', account.userName)
  // The server sends push messages for the chat to this id, so the push service must know it.
  if (isNew) void funcSetJPushTags(root)
  tinode.onDisconnect = () => void reConnect(root)
  tinode.getMeTopic().onPres = (note) => void updatePresence(root, note)
  ChatConnection.client = {
    get connected() {
      return tinode.isAuthenticated()
    },
    userID: account.userID,
    get onlineList() {
      return getCurrentOnlineList()
    },
    fetchTopicList: refreshTopicList,
  }
  await refreshTopicList()
  chatAPI.isOpen = tinode.isAuthenticated()
}

/** Handles a notice of the server: a conversation is online or offline, has a new message, or was deleted. */
async function updatePresence(root: AppVm, { what, src }: { what: string; src: string }): Promise<void> {
  if (what === 'on' || what === 'off') {
    const others = chatAPI.onlineList.filter((peer) => peer !== src)
    chatAPI.onlineList = what === 'on' ? [...others, src] : others
  } else if (what === 'msg' || what === 'gone') {
    if (what === 'msg' && chatAPI.tinodeAccount) unhideTopic(chatAPI.tinodeAccount.userID, src)
    await root.fetchTopicList2().catch(() => undefined)
  }
}

function close(tinode: Tinode): void {
  tinode.onDisconnect = undefined
  tinode.getMeTopic().onPres = undefined
  tinode.disconnect()
}
