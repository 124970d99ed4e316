import type { IncomingMessage, Server } from 'node:http'
import { WebSocketServer } from 'ws'
import type { World } from '../world/world'
import { ChatPeer } from './peer'

const PATH = '/v0/channels'

const peers = new WeakMap<World, ChatPeer>()

/** Lets the server's port take chat connections as well; each joins the chat of its own world. */
export function acceptChats(server: Pick<Server, 'on'>, worldOf: (request: IncomingMessage) => World): void {
  const sockets = new WebSocketServer({ noServer: true })
  server.on('upgrade', (request: IncomingMessage, socket, head) => {
    if (!request.url?.startsWith(PATH)) return
    sockets.handleUpgrade(request, socket, head, (connection) => {
      const { receive, close } = peerOf(worldOf(request)).connect((text) => connection.send(text))
      connection.on('message', (text) => receive(String(text)))
      connection.on('close', close)
    })
  })
}

function peerOf(world: World): ChatPeer {
  const peer = peers.get(world) ?? new ChatPeer(() => world.clock.now())
  peers.set(world, peer)
  return peer
}
