import { Hono } from 'hono'
import type { LocalServer } from './app'
import { getChatServer, pauseChat, setChatOpen } from './chat/sockets'
import type { Fault } from './faults'
import { listRows, readQuery, type Fields } from './query'
import { Collection } from './world/collection'
import { HOME_PLANT } from './world/seed/tenants'

/** Collections with secrets. The routes under `/records` neither show nor change them. */
const SECRET_COLLECTIONS = ['sessions', 'smsCodes', 'chatAccounts', 'files']

/** Collections that users need in order to sign in, or to apply to a plant. */
const SIGN_IN_COLLECTIONS = ['tenants', 'users', 'jobs', 'configs']

/** Creates the routes by which tests and developers control the server itself. */
export function createControls(server: LocalServer): Hono {
  const app = new Hono()

  app.post('/reset', async (context) => {
    const { now } = await readBody(context.req.raw)
    server.reset(typeof now === 'string' ? now : undefined)
    return context.json({})
  })

  app.get('/clock', (context) => context.json({ now: server.world.clock.text() }))
  app.put('/clock', async (context) => {
    const { now, advance } = await readBody(context.req.raw)
    if (typeof now === 'string') server.world.clock.set(now)
    if (typeof advance === 'number') server.world.clock.advance(advance)
    return context.json({ now: server.world.clock.text() })
  })

  /** Sets whether optional fields are null in responses. */
  app.put('/strip-optional', async (context) => {
    const { stripsOptional } = await readBody(context.req.raw)
    server.stripsOptional = stripsOptional === true
    return context.json({})
  })

  app.get('/sms/:mobileNo', (context) => {
    const sent = server.world.smsCodes.find(context.req.param('mobileNo'))
    return sent ? context.json({ code: sent.code }) : context.json({ message: 'no code sent' }, 404)
  })

  app.get('/requests', (context) => context.json({ data: server.requests }))
  app.delete('/requests', (context) => {
    server.requests.length = 0
    return context.json({})
  })

  app.get('/faults', (context) => context.json({ data: server.faults }))
  app.post('/faults', async (context) => {
    server.faults.push((await context.req.json()) as Fault)
    return context.json({})
  })
  app.delete('/faults', (context) => {
    server.faults.length = 0
    return context.json({})
  })

  app.put('/chat', async (context) => {
    const { open } = await readBody(context.req.raw)
    setChatOpen(server.world, open === true)
    return context.json({})
  })
  app.put('/chat/connections', async (context) => {
    const { paused } = await readBody(context.req.raw)
    pauseChat(server.world, paused === true)
    return context.json({})
  })
  app.post('/chat/conversations', async (context) => {
    const { mobileNos, groupName } = await readBody(context.req.raw)
    // The app adds this prefix to the login names of the chat.
    const logins = [mobileNos].flat().map((mobileNo) => `kro${mobileNo}`)
    getChatServer(server.world).startConversation(logins, groupName ? String(groupName) : undefined)
    return context.json({})
  })

  /** Snapshot of all records except those of `SECRET_COLLECTIONS`. POST takes it, and PUT restores it. */
  let savedRecords: [Collection<Fields>, Fields[]][] = []
  app.post('/records', (context) => {
    savedRecords = getCollections(server).map((records) => [records, structuredClone(records.rows)])
    return context.json({})
  })
  app.put('/records', (context) => {
    for (const [records, rows] of savedRecords) {
      records.clear()
      structuredClone(rows).forEach((row) => records.add(row))
    }
    return context.json({})
  })
  /** Removes all records except those of `SIGN_IN_COLLECTIONS` and `SECRET_COLLECTIONS`. */
  app.delete('/records', (context) => {
    const signInCollections = SIGN_IN_COLLECTIONS.map((kind) => getCollection(server, kind))
    for (const records of getCollections(server)) if (!signInCollections.includes(records)) records.clear()
    return context.json({})
  })
  app.get('/records/:kind', (context) => {
    const records = getCollection(server, context.req.param('kind'))
    return context.json(listRows(records.rows, readQuery(new URL(context.req.url).searchParams)))
  })
  app.post('/records/:kind', async (context) => {
    const records = getCollection(server, context.req.param('kind'))
    const record = { [records.key]: records.newID(), tid: HOME_PLANT, ...(await readBody(context.req.raw)) }
    return context.json({ data: records.add(record) })
  })
  app.delete('/records/:kind', (context) => {
    getCollection(server, context.req.param('kind')).clear()
    return context.json({})
  })
  /** Changes the first record whose fields match `which`. */
  app.patch('/records/:kind', async (context) => {
    const { which, fields } = (await context.req.json()) as Record<'which' | 'fields', Fields>
    const hasFields = (record: Fields) => Object.entries(which).every(([name, value]) => record[name] === value)
    const record = getCollection(server, context.req.param('kind')).rows.find(hasFields)
    if (!record) throw new Error('no such record')
    return context.json({ data: Object.assign(record, fields) })
  })
  app.patch('/records/:kind/:id', async (context) => {
    const record = getCollection(server, context.req.param('kind')).find(context.req.param('id'))
    if (!record) return context.json({ message: 'not found' }, 404)
    return context.json({ data: Object.assign(record, await readBody(context.req.raw)) })
  })

  app.all('*', (context) => context.json({ message: `unknown control ${context.req.path}` }, 404))
  app.onError((error, context) => context.json({ message: error.message }, 400))
  return app
}

/** Returns all collections except those with secrets. */
function getCollections({ world }: LocalServer): Collection<Fields>[] {
  const visible = Object.entries(world).filter(([kind]) => !SECRET_COLLECTIONS.includes(kind))
  return visible.flatMap(([, records]) =>
    records instanceof Collection ? [records as unknown as Collection<Fields>] : [],
  )
}

function getCollection({ world }: LocalServer, kind: string): Collection<Fields> {
  const records = SECRET_COLLECTIONS.includes(kind) ? undefined : (world as unknown as Fields)[kind]
  if (!(records instanceof Collection)) throw new Error(`no records named ${kind}`)
  return records as Collection<Fields>
}

async function readBody(request: Request): Promise<Fields> {
  const body = await request.text()
  return body ? (JSON.parse(body) as Fields) : {}
}
