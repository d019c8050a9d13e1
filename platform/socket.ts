import type { Socket, SocketOptions } from './Platform'

/** Servers ignore what reaches them together with the end of a connection. So that follows the last message, in ms. */
const FAREWELL = 200

/** The client is fetched with the first socket: few panels ever open one, and none needs it to draw. */
export function openSocket(url: string, options: SocketOptions = {}): Socket {
  let socket: Socket | undefined
  let isClosed = false
  const opening = import('socket.io-client').then(({ default: connect }) => {
    const opened = connect(url, options)
    socket = opened
    return opened
  })
  const perform = (operation: (socket: Socket) => void) => void opening.then(operation)

  return {
    get connected() {
      return !isClosed && socket?.connected === true
    },
    get id() {
      return socket?.id
    },
    on: (event, handler) => perform(socket => socket.on(event, handler)),
    emit: (...message) => perform(socket => socket.emit(...message)),
    off: () => perform(socket => socket.off()),
    close() {
      isClosed = true
      perform(socket => (socket.connected ? setTimeout(() => socket.close(), FAREWELL) : socket.close()))
    },
  }
}
