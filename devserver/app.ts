import { Hono, type Context } from 'hono'
import { ENDPOINT_PATHS, GATEWAY_PREFIXES, type Gateway } from '@/config/endpointPaths'
import { createControls } from './controls'
import { applyFault, type Fault } from './faults'
import { createTone } from './tone'
import { routes } from './gateways'
import { checkToken } from './gateways/sessions'
import { stripOptional } from './stripOptional'
import { readQuery, recordOf, type Fields } from './query'
import { maskSecrets, type LoggedRequest } from './requestLog'
import { GatewayError, text, type EndpointPath, type Call, type Route } from './route'
import { runPlant } from './world/logic/plantSimulation'
import { createWorld, type World, type WorldOptions } from './world/world'

export interface LocalServer {
  app: Hono
  /** All current records. A reset replaces them. */
  world: World
  faults: Fault[]
  requests: LoggedRequest[]
  /** Whether optional fields are null in responses. */
  stripsOptional: boolean
  reset: (now?: string) => void
}

/** Serves all gateways as one app with its own records. */
export function createLocalServer(options: WorldOptions = {}): LocalServer {
  const server: LocalServer = {
    app: new Hono(),
    world: createWorld(options),
    faults: [],
    requests: [],
    stripsOptional: false,
    reset(now = options.now) {
      server.world = createWorld({ ...options, now })
      server.faults.length = 0
      server.requests.length = 0
      server.stripsOptional = false
    },
  }
  const { app } = server

  app.route(CONTROLS_PATH, createControls(server))
  app.post(`${SPEECH_PATH}/text2audio`, (context) =>
    context.body(createTone(), { headers: { 'Content-Type': 'audio/mp3' } }),
  )
  // Same header as in docs/hosting.md: an uploaded page or SVG must not run scripts in a user's session.
  app.use(async (context, next) => {
    await next()
    context.header('Content-Security-Policy', "script-src 'none'")
  })
  app.use(async (context, next) => {
    const { method, path } = context.req
    server.requests.push(await createLogEntry(context))
    if (options.live) runPlant(server.world)
    const faultResponse = await applyFault(server.faults, method, path, async () => {
      await next()
      return context.res
    })
    if (!faultResponse) await next()
    const reply = faultResponse ?? context.res
    const shouldStrip = server.stripsOptional && reply.ok && reply.headers.get('Content-Type')?.includes('json')
    if (!faultResponse && !shouldStrip) return
    // Otherwise Hono would copy the headers of the previous response into the new one.
    context.res = undefined
    context.res = shouldStrip ? Response.json(stripOptional(await reply.json())) : reply
  })
  for (const route of sortForMatching(routes)) {
    app.on(route.method, pathOf(route.endpoint), async (context) => {
      const reply = await handle(route, await toCall(server.world, context))
      return reply instanceof Response ? reply : context.json(reply)
    })
  }
  app.all('*', async (context) => {
    const { world, token } = await toCall(server.world, context)
    checkToken(world, token)
    throw new GatewayError(`not implemented: ${context.req.method} ${context.req.path}`)
  })
  app.onError((error, context) => {
    if (error instanceof GatewayError) return context.json({ message: error.message }, error.status)
    console.error(error)
    return context.json({ message: error.message }, 500)
  })
  return server
}

const CONTROLS_PATH = '/__test__'
/**
 * Serves a tone to browser tests in place of the speech service. It is a WAV file, but the app plays only responses that
 * are declared as MP3.
 */
const SPEECH_PATH = '/speech'

/** Returns whether the local server handles this path. */
export function isServerPath(path: string): boolean {
  return [
    CONTROLS_PATH,
    SPEECH_PATH,
    // The gateways `main` and `pqe` have no prefix of their own.
    '/api',
    '/vantix',
    '/gateway',
    ...Object.values(GATEWAY_PREFIXES).filter(Boolean),
  ].some((prefix) => path.startsWith(`${prefix}/`))
}

function handle(route: Route, call: Call): object | Promise<object> {
  if (route.isPublic) return route.handle(call)
  return route.handle({ ...call, ...checkToken(call.world, call.token) })
}

async function toCall(world: World, context: Context): Promise<Call> {
  const body = await readBody(context)
  // The `pqe` services receive the token in the body.
  const authorization = context.req.header('Authorization') ?? text(body.x_token)
  return {
    world,
    params: context.req.param() as Record<string, string>,
    query: readQuery(new URL(context.req.url).searchParams),
    body,
    token: authorization.replace(/^Bearer\s*/, ''),
    origin: new URL(context.req.url).origin,
  }
}

/** Returns the fields of a JSON or form body, or an empty object without a body. */
async function readBody({ req }: Context): Promise<Fields> {
  if (req.method === 'GET') return {}
  if (req.header('Content-Type')?.startsWith('multipart/')) return req.parseBody({ all: true })
  const body = await req.text()
  if (!body) return {}
  try {
    return recordOf(JSON.parse(body))
  } catch {
    throw new GatewayError('invalid JSON')
  }
}

async function createLogEntry(context: Context): Promise<LoggedRequest> {
  const { method, path, url } = context.req
  const gateway = Object.values(GATEWAY_PREFIXES).find((prefix) => prefix && path.startsWith(`${prefix}/`)) ?? ''
  return {
    method,
    gateway: gateway.slice(1),
    path: path.slice(gateway.length),
    query: maskSecrets(readQuery(new URL(url).searchParams)),
    body: maskSecrets(await readBody(context)),
  }
}

/** Returns the path of an endpoint on this server. */
export function pathOf(endpoint: EndpointPath): string {
  const [name = '', ...rest] = endpoint.split('/')
  if (name === 'CUBE_THREE_BASE') return [GATEWAY_PREFIXES.cubeThree, ...rest].join('/')
  const gateway = (Object.keys(ENDPOINT_PATHS) as Gateway[]).find((one) => name in ENDPOINT_PATHS[one])
  if (!gateway) throw new Error(`unknown endpoint ${name}`)
  const paths: Readonly<Record<string, string>> = ENDPOINT_PATHS[gateway]
  return [GATEWAY_PREFIXES[gateway] + paths[name], ...rest].join('/')
}

/** Sorts fixed path segments before parameters, so that "changes" in a path is never taken for an id. */
function sortForMatching(all: readonly Route[]): Route[] {
  const key = ({ endpoint }: Route): string => pathOf(endpoint).replaceAll(':', '~')
  return [...all].sort((one, other) => (key(one) < key(other) ? -1 : 1))
}
