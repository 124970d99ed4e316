import type { IncomingMessage, ServerResponse } from 'node:http'
import { getRequestListener } from '@hono/node-server'
import { createLocalServer, isServerPath } from './app'
import { LOST_CONNECTION } from './faults'

const { app } = createLocalServer({ tell: (text) => console.log(text) })

const listener = getRequestListener(
  async (request, { incoming }) => {
    const response = await app.fetch(request)
    if (response.headers.has(LOST_CONNECTION)) incoming.socket.destroy()
    return response
  },
  { overrideGlobalObjects: false },
)

/** Answers the gateways' paths and leaves all others to the server that it is mounted on. */
export function middleware(request: IncomingMessage, response: ServerResponse, next: () => void): void {
  const path = new URL(request.url ?? '/', 'http://localhost').pathname
  if (isServerPath(path)) void listener(request, response)
  else next()
}
