import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import { getRequestListener } from '@hono/node-server'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { acceptChat } from './chat/sockets'
import { createLocalServer, isServerPath, type LocalServer } from './app'
import { DROP_CONNECTION_HEADER } from './faults'
import { E2E_START_TIME } from './world/clock'

/** Header that selects the world of a request. Each browser test has its own, so that tests can run in parallel. */
const WORLD_HEADER = 'x-world'

export const servers = new Map<string, LocalServer>()

const listener = getRequestListener(
  async (request, { incoming }) => {
    const response = await getServer(request.headers.get(WORLD_HEADER) ?? '').app.fetch(request)
    if (!response.headers.has(DROP_CONNECTION_HEADER)) return response
    // Send a part of the response. Browsers repeat a request by themselves if the connection closes without any data.
    incoming.socket.end('HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\n ')
    return RESPONSE_ALREADY_SENT
  },
  { overrideGlobalObjects: false },
)

/** Handles requests to the local server, and passes all others on to `next`. */
export function middleware(request: IncomingMessage, response: ServerResponse, next: () => void): void {
  // Not parsed by `new URL()`, which throws for paths such as "//?phone=android".
  const [path = ''] = (request.url ?? '').split('?')
  if (isServerPath(path)) void listener(request, response)
  else next()
}

/** Accepts chat connections. WebSockets cannot send the header, so a cookie names their world. */
export function handleChatUpgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
  const [, worldName = ''] = new RegExp(`\\b${WORLD_HEADER}=([^;]*)`).exec(request.headers.cookie ?? '') ?? []
  acceptChat(request, socket, head, () => getServer(worldName).world)
}

/** Keeps users signed in when a change of the code has reset all records. */
export function restoreSessions(previous: { servers: ReadonlyMap<string, LocalServer> }): void {
  for (const [name, { world }] of previous.servers) {
    const { sessions, fileTokens } = getServer(name).world
    for (const session of world.sessions.rows) sessions.add(session)
    for (const token of world.fileTokens) fileTokens.add(token)
  }
}

/** Returns the server of a world. Requests without a name come from developers, whose world runs in real time. */
function getServer(name: string): LocalServer {
  const options = name ? { now: E2E_START_TIME } : { live: true, log: (text: string) => console.log(text) }
  const server = servers.get(name) ?? createLocalServer(options)
  servers.set(name, server)
  return server
}
