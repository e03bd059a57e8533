import { config } from '@/common/config'

// For pages that are yet to come. It tells what it does on the console alone, and without an address in the settings nothing.
const address = config.WSSERVER
const supported = 'WebSocket' in globalThis
if (address && !supported) console.log('抱歉，您的浏览器不支持WebSocket协议！')

/** Connects when the module loads. */
const socket = address && supported ? connect() : undefined

function connect() {
  const socket = new WebSocket(address)
  socket.onopen = () => console.log('打开WebSocket服务正常，浏览器支持WebSocket!')
  socket.onmessage = ({ data }) => console.log(data)
  socket.onclose = () => console.log('WebSocket关闭!')
  return socket
}

export function send(message: string) {
  if (socket?.readyState === WebSocket.OPEN) socket.send(message)
  else if (socket) console.log('WebSocket连接没有建立成功！')
}

export function closeWebSocket() {
  if (!socket) return
  console.log('WebSocket关闭!')
  socket.close()
}
