import type { Answer, Tinode, Topic } from 'tinode-sdk'
import { EditionFlags } from '@/config/editions'
import { Settings } from '@/config/settings'

/** Milliseconds that opening a connection may take. */
const CONNECT_TIMEOUT_MS = 10_000

/** Opens a connection without signing in. */
export async function connectToServer(appName: string, platform: string): Promise<Tinode> {
  const { Tinode } = await import('tinode-sdk')
  Tinode.setDatabaseProvider(noDatabase)
  const options = {
    appName,
    platform,
    ...getServerAddress(),
    apiKey: Settings.chat.key,
    transport: 'ws',
    persist: false,
  } as const
  const client = await new Promise<Tinode>((resolve) => {
    const created: Tinode = new Tinode(options, () => resolve(created))
  })
  // A lost connection is taken up by a new client. This one would go on trying without a pause, even once it is closed.
  Object.assign(client._connection, { autoreconnect: false, reconnect: () => undefined })
  dropNotesWhenOffline(client)
  // A connection that is begun on a dead line may hang for minutes after the line is back.
  const timer = setTimeout(() => client.disconnect(), CONNECT_TIMEOUT_MS)
  try {
    await client.connect()
  } catch {
    throw new Error('The chat server is out of reach')
  } finally {
    clearTimeout(timer)
  }
  return client
}

/** Receipts follow their message after a moment; when the connection has gone by then, they are dropped. */
function dropNotesWhenOffline(client: Tinode): void {
  const send = client.note.bind(client)
  client.note = (topic, what, seq) => {
    if (client.isConnected()) send(topic, what, seq)
  }
}

/** Milliseconds that a picture may take. */
const PICTURE_TIMEOUT_MS = 60_000

/**
 * The chat client waits five seconds for each answer. A picture takes longer on a poor line and holds up whatever is sent
 * behind it, so the five seconds of all begin only once it is through.
 */
export function extendTimeout<T>(topic: Topic, answer: Promise<T>): Promise<T> {
  const end = Date.now() + PICTURE_TIMEOUT_MS
  const countFrom = (time: number) => {
    for (const waiting of Object.values(topic._tinode._pendingPromises)) waiting.ts = new Date(time)
  }
  const timer = setInterval(countFrom, 1000, end)
  return answer.finally(() => {
    clearInterval(timer)
    countFrom(Date.now())
  })
}

/** Whether the server answers: a connection can be dead without having been closed. */
export async function isAlive(client: Tinode): Promise<boolean> {
  const me = client.getMeTopic()
  // While a picture is being sent, this answer would come too late, so the connection counts as alive.
  if (Object.keys(me._tinode._pendingPromises).length > 0) return true
  const answer = me.getMeta(me.startMetaQuery().withDesc().build())
  return answer.then(
    () => true,
    () => false,
  )
}

/** Also signs in with the new account. */
export function createdAccount(client: Tinode, login: string, name: string, password: string): Promise<Answer> {
  return client.createAccountBasic(login, password, { public: { fn: name } })
}

export function funcLoginTinode(client: Tinode, login: string, password: string): Promise<Answer> {
  return client.loginBasic(login, password)
}

/** Without a setting, the chat server is expected where the page came from. */
function getServerAddress(): { host: string; secure: boolean } {
  const { isDev } = EditionFlags
  const host = isDev ? Settings.chat.devAddress : Settings.chat.address
  return host ? { host, secure: !isDev } : { host: location.host, secure: location.protocol === 'https:' }
}

/** No message is kept on the phone, but the chat client insists on emptying its database. */
const noDatabase = {
  deleteDatabase() {
    const request: { onsuccess?: () => void } = {}
    queueMicrotask(() => request.onsuccess?.())
    return request
  },
}
