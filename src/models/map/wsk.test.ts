/*
 * Runs the socket module against a fake WebSocket that opens and receives messages only when a
 * test calls its handlers. As the module connects while it loads, each test starts from a fresh
 * module registry and sets the address before importing it. What was sent and logged is then
 * compared in order.
 */
import { beforeEach, expect, it, vi } from 'vitest'

/** The server at the other end answers when a test says so. */
class Socket {
  static OPEN = 1
  static made: Socket[] = []
  readyState = 0
  sent: string[] = []
  declare onopen: () => void
  declare onmessage: (event: { data: string }) => void
  declare onclose: () => void
  constructor(readonly address: string) {
    Socket.made.push(this)
  }
  send(message: string) {
    this.sent.push(message)
  }
  close() {
    // Calls the handler at once, so the log gets the module's own closing line and then the same
    // line from `onclose`.
    this.onclose()
  }
}

const log = vi.spyOn(console, 'log').mockImplementation(() => {})
const said = () => log.mock.calls.flat()

beforeEach(() => {
  vi.resetModules()
  vi.stubGlobal('WebSocket', Socket)
  log.mockClear()
  Socket.made = []
})

/** The module as it loads where the settings name this address. */
async function load(WSSERVER: string) {
  const { config } = await import('@/common/config')
  // Has to come before the import below, which reads the address once, at load.
  Object.assign(config, { WSSERVER })
  return import('./wsk')
}

it('connects to the socket server, and drops what is sent before that has answered', async () => {
  const { send, closeWebSocket } = await load('wss://socket.example')
  const socket = Socket.made[0]!
  expect(socket.address).toBe('wss://socket.example')
  send('early')
  Object.assign(socket, { readyState: Socket.OPEN }).onopen()
  send('hello')
  socket.onmessage({ data: 'welcome' })
  closeWebSocket()
  expect(socket.sent).toEqual(['hello'])
  expect(said()).toEqual(['WebSocket连接没有建立成功！', '打开WebSocket服务正常，浏览器支持WebSocket!', 'welcome', 'WebSocket关闭!', 'WebSocket关闭!'])
})

it('stays silent without an address', async () => {
  const { send, closeWebSocket } = await load('')
  send('hello')
  closeWebSocket()
  expect([Socket.made, said()]).toEqual([[], []])
})
