import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import type { World } from '../world/world'
import { ChatPeer } from './peer'

const PATH = '/v0/channels'

/** The chat server of a world and its open connections. */
interface Exchange {
  peer: ChatPeer
  lines: Set<WebSocket>
  isOpen: boolean
}

const sockets = new WebSocketServer({ noServer: true })
const exchanges = new WeakMap<World, Exchange>()

/** Connects a client that asks for the chat to the chat server of its world. */
export function acceptChat(request: IncomingMessage, socket: Duplex, head: Buffer, worldOf: () => World): void {
  if (!request.url?.startsWith(PATH)) return
  const { peer, lines, isOpen } = exchangeOf(worldOf())
  if (!isOpen) return void socket.destroy()
  sockets.handleUpgrade(request, socket, head, (line) => {
    const { receive, close } = peer.connect((text) => line.send(text))
    lines.add(line)
    // Who sends nonsense loses his own line, not everybody the server.
    const cut = (error: unknown) => {
      console.error(error)
      line.terminate()
    }
    line.on('error', cut)
    line.on('message', (text) => {
      try {
        receive(String(text))
      } catch (error) {
        cut(error)
      }
    })
    line.on('close', () => {
      lines.delete(line)
      close()
    })
  })
}

/** Opens or closes the chat server; closing it cuts all connections and refuses new ones. */
export function openChat(world: World, isOpen: boolean): void {
  const exchange = exchangeOf(world)
  exchange.isOpen = isOpen
  if (!isOpen) exchange.lines.forEach((line) => line.terminate())
}

/** Leaves what comes by the present connections unread, as on a dead line, or reads it at last. New ones work. */
export function holdChat(world: World, isHeld: boolean): void {
  for (const line of exchangeOf(world).lines)
    if (isHeld) line.pause()
    else line.resume()
}

export function chatPeerOf(world: World): ChatPeer {
  return exchangeOf(world).peer
}

function exchangeOf(world: World): Exchange {
  const exchange = exchanges.get(world) ?? {
    peer: new ChatPeer(() => world.clock.now()),
    lines: new Set(),
    isOpen: true,
  }
  exchanges.set(world, exchange)
  return exchange
}
