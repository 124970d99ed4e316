import type { BallProp, Frame } from '@/store/records/packing'
import { publicRoute, GatewayError, text, type Call, type Route } from '../route'
import { pour, shake } from '../world/logic/packing'
import { checkToken } from './sessions'

/** The packing simulation. It responds with the URL of its frames, which can be read without a token. */
export const simulations: Route[] = [
  publicRoute('POST', 'CUBE_THREE_BASE/simulation', (call) => saveFrames(call, pour(radiiOf(call)))),
  publicRoute('POST', 'CUBE_THREE_BASE/simulation/shake', (call) =>
    saveFrames(call, shake(radiiOf(call), requireList(call.body.ballPositions) as Frame)),
  ),
  publicRoute('GET', 'CUBE_THREE_BASE/documents/:id', ({ world, params }) => {
    const document = world.simulations.find(params.id)
    if (!document) throw new GatewayError('not found')
    return document.frames
  }),
]

function saveFrames({ world, origin }: Call, frames: Frame[]): Response {
  const { id } = world.simulations.add({ id: world.simulations.newID(), frames })
  return new Response(`${origin}/cube-three/documents/${id}`)
}

function radiiOf({ world, query, body }: Call): number[] {
  checkToken(world, text(query.token))
  const stones = requireList(body.ballProps) as BallProp[]
  return stones.flatMap(({ count, grainSize }) => Array<number>(count).fill(grainSize / 2))
}

function requireList(value: unknown): unknown[] {
  if (!Array.isArray(value)) throw new GatewayError('invalid JSON')
  return value
}
