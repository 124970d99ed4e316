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

/** Connects a WebSocket client to the chat server of its world. Ignores requests for other paths. */
export function acceptChat(request: IncomingMessage, socket: Duplex, head: Buffer, getWorld: () => World): void {
  if (!request.url?.startsWith(PATH)) return
  const { chatServer, connections, isOpen } = getChatState(getWorld())
  if (!isOpen) return void socket.destroy()
  sockets.handleUpgrade(request, socket, head, (connection) => {
    const { receive, close } = chatServer.connect((text) => connection.send(text))
    connections.add(connection)
    // An invalid message closes only its own connection, not the whole server.
    const closeOnError = (error: unknown) => {
      console.error(error)
      connection.terminate()
    }
    connection.on('error', closeOnError)
    connection.on('message', (text) => {
      try {
        receive(String(text))
      } catch (error) {
        closeOnError(error)
      }
    })
    connection.on('close', () => {
      connections.delete(connection)
      close()
    })
  })
}

/** Opens or closes the chat server. Closing it ends all connections and refuses new ones. */
export function setChatOpen(world: World, isOpen: boolean): void {
  const chatState = getChatState(world)
  chatState.isOpen = isOpen
  if (!isOpen) chatState.connections.forEach((connection) => connection.terminate())
}

/** Stops reading from the open connections, as if the network were down, or resumes it. New connections still work. */
export function pauseChat(world: World, isPaused: boolean): void {
  for (const connection of getChatState(world).connections)
    if (isPaused) connection.pause()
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
