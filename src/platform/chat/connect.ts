import type { ServerResponse, Tinode, Topic } from 'tinode-sdk'
import { EditionFlags } from '@/config/editions'
import { Settings } from '@/config/settings'

const CONNECT_TIMEOUT_MS = 10_000

/** Opens a connection without signing in. `appName` and `platform` describe the client to the server. */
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
  // Disable the library's own reconnecting, which retries without a pause, even after the client has been closed. When
  // the connection is lost, the app creates a new client instead.
  Object.assign(client._connection, { autoreconnect: false, reconnect: () => undefined })
  dropNotesWhenOffline(client)
  // An attempt that starts while the device is offline may hang for minutes, even after the device is back online.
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

/**
 * The chat library tells the server after a delay which messages have been received. Drops such a note if the connection
 * has been closed by then.
 */
function dropNotesWhenOffline(client: Tinode): void {
  const send = client.note.bind(client)
  client.note = (topic, what, seq) => {
    if (client.isConnected()) send(topic, what, seq)
  }
}

const PICTURE_TIMEOUT_MS = 60_000

/**
 * Extends the chat library's timeout of five seconds per response, for requests that send or load pictures. These take
 * longer on a slow connection and delay all other requests, whose five seconds start only when `response` has settled.
 */
export function extendTimeout<T>(topic: Topic, response: Promise<T>): Promise<T> {
  const pictureDeadline = Date.now() + PICTURE_TIMEOUT_MS
  const startTimeoutsAt = (time: number) => {
    for (const pending of Object.values(topic._tinode._pendingPromises)) pending.ts = new Date(time)
  }
  // Repeat this for requests that are added while the picture is being sent or loaded.
  const timer = setInterval(startTimeoutsAt, 1000, pictureDeadline)
  return response.finally(() => {
    clearInterval(timer)
    startTimeoutsAt(Date.now())
  })
}

/** Returns whether the server responds. A connection can be dead although it was never closed. */
export async function isAlive(client: Tinode): Promise<boolean> {
  const me = client.getMeTopic()
  // Another request is pending. It may be a picture, which would delay this response too long, so assume that the
  // connection works.
  if (Object.keys(me._tinode._pendingPromises).length > 0) return true
  const response = me.getMeta(me.startMetaQuery().withDesc().build())
  return response.then(
    () => true,
    () => false,
  )
}

/** Creates a chat account and signs in with it. */
export function createChatAccount(
  client: Tinode,
  login: string,
  name: string,
  password: string,
): Promise<ServerResponse> {
  return client.createAccountBasic(login, password, { public: { fn: name } })
}

export function funcLoginTinode(client: Tinode, login: string, password: string): Promise<ServerResponse> {
  return client.loginBasic(login, password)
}

/** Returns the configured address, or that of the page if none is configured. */
function getServerAddress(): { host: string; secure: boolean } {
  const { isDev } = EditionFlags
  const host = isDev ? Settings.chat.devAddress : Settings.chat.address
  return host ? { host, secure: !isDev } : { host: location.host, secure: location.protocol === 'https:' }
}

/**
 * Replaces the chat library's database, because messages aren't stored on the phone. With `persist: false`, the
 * library calls only `deleteDatabase`.
 */
const noDatabase = {
  deleteDatabase() {
    const request: { onsuccess?: () => void } = {}
    queueMicrotask(() => request.onsuccess?.())
    return request
  },
}
