/*
 * Connects openSocket to a real Socket.IO server on a free local port and watches both ends.
 * Events must pass in both directions and acknowledgements must come back, before the phone's side
 * closes and the server reports what it last heard.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Server } from 'socket.io'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openSocket } from '../../platform/socket'

/** A busy machine takes its time. */
const patience = { timeout: 20_000 }

test('a socket speaks with a server of the old protocol, which hears its last words', async () => {
  vi.useRealTimers()
  const http = createServer()
  await new Promise<void>(listening => http.listen(0, '127.0.0.1', listening))
  // Without this option the server turns away clients that speak revision 3 of the Engine.IO
  // protocol.
  const server = new Server(http, { allowEIO3: true })
  onTestFinished(() => void server.close())
  const [told, left] = [vi.fn(), vi.fn()]
  server.on('connection', phone => {
    phone.on('pair', (data, answer) => answer({ accepted: data.channel }))
    phone.on('tell', told)
    phone.on('disconnect', left)
    phone.emit('reqIdentity', { who: 1 })
  })

  const socket = openSocket(`http://127.0.0.1:${(http.address() as AddressInfo).port}`, { forceNew: true })
  const answers: unknown[] = []
  socket.on('reqIdentity', data => answers.push(data))
  socket.emit('pair', { channel: 'ABC' }, (answer: unknown) => answers.push(answer))
  // The server's event and the acknowledgement may arrive in either order, so only their presence
  // is checked.
  await vi.waitFor(() => expect(answers).toEqual(expect.arrayContaining([{ who: 1 }, { accepted: 'ABC' }])), patience)
  expect(socket.connected).toBe(true)
  expect(socket.id).toBeTruthy()

  for (const last of [1, 2, 3]) socket.emit('tell', last)
  // Closing follows the three emits without a pause: the socket counts as closed at once, yet the
  // server must still get 1, 2 and 3 in order.
  socket.close()
  expect(socket.connected).toBe(false)
  await vi.waitFor(() => expect(left).toHaveBeenCalledOnce(), patience)
  expect(told.mock.calls.map(([last]) => last)).toEqual([1, 2, 3])
})
