/**
 * Types the client's default export with the platform's own Socket.
 */
declare module 'socket.io-client' {
  import type { Socket, SocketOptions } from './Platform'

  export default function connect(url: string, options: SocketOptions): Socket
}
