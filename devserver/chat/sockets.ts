import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import type { World } from '../world/world'
import { ChatServer } from './chatServer'

const PATH = '/v0/channels'

/** The chat server of a world and its open connections. */
interface ChatState {
  chatServer: ChatServer
  connections: Set<WebSocket>
  isOpen: boolean
}

const sockets = new WebSocketServer({ noServer: true })
const chatStates = new WeakMap<World, ChatState>()

/** Connects a client that asks for the chat to the chat server of its world. */
export function acceptChat(request: IncomingMessage, socket: Duplex, head: Buffer, worldOf: () => World): void {
  if (!request.url?.startsWith(PATH)) return
  const { chatServer, connections, isOpen } = getChatState(worldOf())
  if (!isOpen) return void socket.destroy()
  sockets.handleUpgrade(request, socket, head, (connection) => {
    const { receive, close } = chatServer.connect((text) => connection.send(text))
    connections.add(connection)
    // An invalid message closes only its own connection, not the whole server.
    const cut = (error: unknown) => {
      console.error(error)
      connection.terminate()
    }
    connection.on('error', cut)
    connection.on('message', (text) => {
      try {
        receive(String(text))
      } catch (error) {
        cut(error)
      }
    })
    connection.on('close', () => {
      connections.delete(connection)
      close()
    })
  })
}

/** Opens or closes the chat server; closing it cuts all connections and refuses new ones. */
export function setChatOpen(world: World, isOpen: boolean): void {
  const chatState = getChatState(world)
  chatState.isOpen = isOpen
  if (!isOpen) chatState.connections.forEach((connection) => connection.terminate())
}

/** Stops reading from the open connections, as if they were dead, or resumes reading. New connections work. */
export function pauseChat(world: World, isHeld: boolean): void {
  for (const connection of getChatState(world).connections)
    if (isHeld) connection.pause()
    else connection.resume()
}

export function getChatServer(world: World): ChatServer {
  return getChatState(world).chatServer
}

function getChatState(world: World): ChatState {
  const chatState = chatStates.get(world) ?? {
    chatServer: new ChatServer(() => world.clock.now()),
    connections: new Set(),
    isOpen: true,
  }
  chatStates.set(world, chatState)
  return chatState
}
