import type { Answer, Tinode, Topic } from 'tinode-sdk'
import { EditionFlags } from '@/config/editions'
import { Settings } from '@/config/settings'

/** Opens a connection that nobody has signed in to yet. */
export async function connectToServer(appName: string, platform: string): Promise<Tinode> {
  const { Tinode } = await import('tinode-sdk')
  Tinode.setDatabaseProvider(noDatabase)
  const options = {
    appName,
    platform,
    ...serverPlace(),
    apiKey: Settings.chat.key,
    transport: 'ws',
    persist: false,
  } as const
  const client = await new Promise<Tinode>((resolve) => {
    const created: Tinode = new Tinode(options, () => resolve(created))
  })
  try {
    await client.connect()
    dropLateNotes(client)
    return client
  } catch {
    // Left alone, it would try again for ever.
    client.disconnect()
    throw new Error('The chat server is out of reach')
  }
}

/** Receipts go out a moment after their message, when the connection may be gone: they are of no use then. */
function dropLateNotes(client: Tinode): void {
  const send = client.note.bind(client)
  client.note = (topic, what, seq) => {
    if (client.isConnected()) send(topic, what, seq)
  }
}

/** Milliseconds that a picture may be on its way. */
const PATIENCE = 60_000

/** The chat client gives each answer five seconds, in which no picture comes through a poor line. */
export function waitLonger<T>(topic: Topic, answer: Promise<T>): Promise<T> {
  for (const waiting of Object.values(topic._tinode._pendingPromises)) waiting.ts = new Date(Date.now() + PATIENCE)
  return answer
}

/** Whether the other end answers: a line can be dead without anybody having closed it. */
export async function isAlive(client: Tinode): Promise<boolean> {
  const me = client.getMeTopic()
  // Behind a picture that is on its way, this answer would come too late.
  if (Object.keys(me._tinode._pendingPromises).length > 0) return true
  const answer = me.getMeta(me.startMetaQuery().withDesc().build())
  return answer.then(
    () => true,
    () => false,
  )
}

/** Signs in with the new account as well. */
export function createdAccount(client: Tinode, login: string, name: string, password: string): Promise<Answer> {
  return client.createAccountBasic(login, password, { public: { fn: name } })
}

export function funcLoginTinode(client: Tinode, login: string, password: string): Promise<Answer> {
  return client.loginBasic(login, password)
}

/** Without a setting, the chat server is reached where the page itself came from. */
function serverPlace(): { host: string; secure: boolean } {
  const { isDev } = EditionFlags
  const host = isDev ? Settings.chat.devAddress : Settings.chat.address
  return host ? { host, secure: !isDev } : { host: location.host, secure: location.protocol === 'https:' }
}

/** No message is kept on the phone; the chat client wants to empty its database even then. */
const noDatabase = {
  deleteDatabase() {
    const request: { onsuccess?: () => void } = {}
    queueMicrotask(() => request.onsuccess?.())
    return request
  },
}
