import type { Answer, Tinode } from 'tinode-sdk'
import { shallowReactive, watch } from 'vue'
import { connectToServer, createdAccount, funcLoginTinode, isAlive } from '@/platform/chat/connect'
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

/** The client's one connection to the chat server. */
export const chatAPI = shallowReactive(signedOut())

interface ChatState {
  tinode?: Tinode
  /** Whether the connection stands and the user is signed in. */
  isOpen: boolean
  tinodeAccount?: ChatAccount
  topicList: ChatTopic[]
  /** Names of the conversations that are online, the latest last. */
  onlineList: string[]
}

function signedOut(): ChatState {
  return { tinode: undefined, isOpen: false, tinodeAccount: undefined, topicList: [], onlineList: [] }
}

/** Without a connection nobody is known to be online. */
const online = () => (chatAPI.isOpen ? chatAPI.onlineList : [])
watch(online, () => void useChatStore().fetchOnlineList(), { flush: 'sync' })

let joining: Promise<void> | undefined
ChatConnection.leave = leaveChat

/** Signs in, unless the connection stands. */
export async function joinChat(root: AppVm): Promise<void> {
  const { tinode, isOpen } = chatAPI
  if (isOpen && tinode && ((await isAlive(tinode)) || chatAPI.tinode !== tinode)) return
  chatAPI.isOpen = false
  await connect((client) => signInToChat(root, client))
}

/** Takes up a lost connection. There is one try, which fails in silence; then there is no chat until somebody asks for it. */
async function reConnect(root: AppVm): Promise<void> {
  chatAPI.isOpen = false
  await connect((client) => resumeChat(root, client)).catch(() => undefined)
}

/** Whoever asks for a connection while one is being opened waits for that one. */
async function connect(enter: (client: Tinode) => Promise<void>): Promise<void> {
  joining ??= openConnection(enter)
  const mine = joining
  await mine.finally(() => {
    if (joining === mine) joining = undefined
  })
}

async function openConnection(enter: (client: Tinode) => Promise<void>): Promise<void> {
  const session = currentSession()
  if (chatAPI.tinode) close(chatAPI.tinode)
  const client = await connectToServer('test', 'web')
  if (session !== currentSession()) return client.disconnect()
  chatAPI.tinode = client
  try {
    await enter(client)
  } catch (error) {
    close(client)
    throw error
  }
}

/** Signs the user in, the first time with a new account. */
async function signInToChat(root: AppVm, client: Tinode): Promise<void> {
  const known = await logFailure('获取用户信息错误', fetchAccount(root))
  if (known) await signIn(client, known)
  await startChat(root, client, known ?? (await createAccount(root, client)))
  DebugLog.log(known ? '已有账号，登录成功' : '创建了账号，登录成功')
}

async function resumeChat(root: AppVm, client: Tinode): Promise<void> {
  const known = await fetchAccount(root)
  if (!known) return close(client)
  await signIn(client, known)
  await startChat(root, client, known)
  DebugLog.log('断线重连')
}

/** Logs what failed, and leaves the failure itself to the caller. */
function logFailure<T>(failure: string, work: Promise<T>): Promise<T> {
  return work.catch((error: unknown) => {
    DebugLog.log(failure)
    throw error
  })
}

/** Signs out, and forgets who was online and what was said. */
function leaveChat(): void {
  if (chatAPI.tinode) close(chatAPI.tinode)
  Object.assign(chatAPI, signedOut())
  ChatConnection.client = undefined
  joining = undefined
  useChatStore().$reset()
}

/** Also reads who is online, because the server's notes only tell who comes or leaves from now on. */
async function refreshTopicList(): Promise<ChatTopic[]> {
  const client = chatAPI.tinode
  if (!client) throw new Error('chat not connected')
  const topics = await fetchTopicList(client.getMeTopic())
  if (chatAPI.tinode !== client) throw new Abandoned()
  chatAPI.topicList = topics
  chatAPI.onlineList = topics.filter((one) => one.online).map(({ topic }) => topic)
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

async function createAccount(root: AppVm, client: Tinode): Promise<ChatAccount> {
  const userAccount = root.getUserInfo()?.mobileNo ?? ''
  const userName = root.getUserName() ?? ''
  const pwd = randomString(8)
  const { params } = await logFailure(
    '创建账号失败2',
    createdAccount(client, loginName({ userAccount }), userName, pwd),
  )
  const account = { userID: params?.user ?? '', userAccount, userName, pwd }
  try {
    await logFailure('创建账号失败', root.createTinodeAccount({ data: account }))
  } catch (error) {
    // Nobody knows the new account's password, so its name must be free for the next try.
    await client.delCurrentUser(true).catch(() => undefined)
    throw error
  }
  return account
}

function signIn(client: Tinode, account: ChatAccount): Promise<Answer> {
  return logFailure('登录失败', funcLoginTinode(client, loginName(account), account.pwd))
}

/** The chat server's name for an account, which is otherwise known by its mobile number. */
function loginName({ userAccount }: Pick<ChatAccount, 'userAccount'>): string {
  return `kro${userAccount}`
}

/** Opens the connection to the store and the screens, unless the user has signed out meanwhile. */
async function startChat(root: AppVm, client: Tinode, account: ChatAccount): Promise<void> {
  if (chatAPI.tinode !== client) throw new Abandoned()
  chatAPI.tinodeAccount = account
  const isNew = LocalStore.get('tinodeID') !== account.userID
  LocalStore.set('tinodeID', account.userID)
  LocalStore.set('tinodeName', account.userName)
  // The server pushes chat messages by this id, which the push service has not heard of yet.
  if (isNew) void funcSetJPushTags(root)
  client.onDisconnect = () => void reConnect(root)
  client.getMeTopic().onPres = (note) => void updatePresence(root, note)
  ChatConnection.client = {
    get connected() {
      return client.isAuthenticated()
    },
    userID: account.userID,
    get onlineList() {
      return online()
    },
    fetchTopicList: refreshTopicList,
  }
  await refreshTopicList()
  chatAPI.isOpen = client.isAuthenticated()
}

async function updatePresence(root: AppVm, { what, src }: { what: string; src: string }): Promise<void> {
  if (what === 'on' || what === 'off') {
    const others = chatAPI.onlineList.filter((peer) => peer !== src)
    chatAPI.onlineList = what === 'on' ? [...others, src] : others
  } else if (what === 'msg' || what === 'gone') {
    if (what === 'msg' && chatAPI.tinodeAccount) unhideTopic(chatAPI.tinodeAccount.userID, src)
    await root.fetchTopicList2().catch(() => undefined)
  }
}

function close(client: Tinode): void {
  client.onDisconnect = undefined
  client.getMeTopic().onPres = undefined
  client.disconnect()
}
