import axios, { AxiosError } from 'axios'
import type { Hono } from 'hono'
import { afterEach, beforeEach } from 'vitest'
import { ENDPOINT_PATHS, GATEWAY_PREFIXES } from '@/config/endpointPaths'
import { DEMO_PASSWORD } from './accounts'
import { createLocalServer, type LocalServer } from './app'
import { DROP_CONNECTION_HEADER, type Fault } from './faults'
import type { LoggedRequest } from './requestLog'
import type { World, WorldOptions } from './world/world'

type ResponseClass = NonNullable<NonNullable<typeof axios.defaults.env>['Response']>

interface TestServer {
  readonly world: World
  readonly app: Hono
  /** Signs in through the server and returns the token. `tid` may be omitted for users with one plant. */
  signIn: (mobileNo: string, tid?: string) => Promise<string>
  /** Requests since the test began, without secrets. */
  requests: () => LoggedRequest[]
  /** Delays requests to a path or makes them fail. */
  fail: (fault: Fault) => void
}

/** Handles all axios requests of a test file in the same process, with new records for each test. */
export function useLocalServer(options: WorldOptions = {}): TestServer {
  const { adapter, env } = axios.defaults
  let server: LocalServer

  beforeEach(() => {
    server = createLocalServer(options)
    axios.defaults.adapter = 'fetch'
    axios.defaults.env = { ...env, fetch: fetchFromServer, Request, Response: Response as ResponseClass }
  })
  afterEach(() => {
    Object.assign(axios.defaults, { adapter, env })
  })

  async function fetchFromServer(input: string | URL | Request, init?: RequestInit): Promise<Response> {
    const request = new Request(input, init)
    const response = await Promise.race([server.app.fetch(request), rejectOnAbort(init?.signal ?? request.signal)])
    if (response.headers.has(DROP_CONNECTION_HEADER)) throw new TypeError('Failed to fetch')
    return response
  }

  return {
    get world() {
      return server.world
    },
    get app() {
      return server.app
    },
    async signIn(mobileNo, tid = '') {
      const previousCount = server.requests.length
      const response = await server.app.request(GATEWAY_PREFIXES.user + ENDPOINT_PATHS.user.AUTH_TOKEN_NEW_URL, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ username: mobileNo, password: DEMO_PASSWORD, tid }),
      })
      const reply = (await response.json()) as { token?: string; message?: string }
      if (!reply.token) throw new Error(reply.message)
      // Tests expect only their own requests in the log.
      server.requests.splice(previousCount, 1)
      return reply.token
    },
    requests: () => server.requests,
    fail: (fault) => server.faults.push(fault),
  }
}

/** Rejects when the request is aborted, for example by a timeout. */
function rejectOnAbort(signal: AbortSignal): Promise<never> {
  return new Promise((_, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason), { once: true })
  })
}

/** Returns a function that sends requests with this token. For an error response, it returns the message. */
export function createClient(token: string) {
  return async (method: string, url: string, data?: object) => {
    const headers = token ? { Authorization: `Bearer ${token}` } : {}
    try {
      return (await axios.request({ method, url, headers, ...(method === 'get' ? { params: data } : { data }) })).data
    } catch (error) {
      if (error instanceof AxiosError && error.response) return error.response.data.message
      throw error
    }
  }
}
