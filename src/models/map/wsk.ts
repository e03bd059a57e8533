import { config } from '@/common/config'

const supported = 'WebSocket' in globalThis

function connect() {
  const socket = new WebSocket(config.WSSERVER)
  socket.onopen = () => console.log('打开WebSocket服务正常，浏览器支持WebSocket!')
  socket.onmessage = ({ data }) => console.log(data)
  socket.onclose = () => console.log('WebSocket关闭!')
  return socket
}

if (!supported) console.log('抱歉，您的浏览器不支持WebSocket协议！')

/** Connects when the module loads, where the settings name a socket server. */
const socket = supported && config.WSSERVER ? connect() : undefined

export function send(message: string) {
  if (socket?.readyState === WebSocket.OPEN) socket.send(message)
  else if (supported) console.log('WebSocket连接没有建立成功！')
}

/** For pages that are yet to come. */
export function closeWebSocket() {
  console.log('WebSocket关闭!')
  socket?.close()
}
