import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer } from 'ws'
import type { World } from '../world/world'
import { ChatPeer } from './peer'

const PATH = '/v0/channels'

const sockets = new WebSocketServer({ noServer: true })
const peers = new WeakMap<World, ChatPeer>()

/** Lets a connection that asks for the chat join that of its own world. */
export function acceptChat(request: IncomingMessage, socket: Duplex, head: Buffer, worldOf: () => World): void {
  if (!request.url?.startsWith(PATH)) return
  sockets.handleUpgrade(request, socket, head, (connection) => {
    const { receive, close } = peerOf(worldOf()).connect((text) => connection.send(text))
    connection.on('message', (text) => receive(String(text)))
    connection.on('close', close)
  })
}

function peerOf(world: World): ChatPeer {
  const peer = peers.get(world) ?? new ChatPeer(() => world.clock.now())
  peers.set(world, peer)
  return peer
}
