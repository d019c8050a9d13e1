import { createServer, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Server } from 'socket.io'
import { Cloud } from './Cloud'
import { Coach } from './coach/Coach'
import type { Firmware } from './module/FirmwareUpdate'
import { Module } from './module/Module'
import { type BleRequest, Radio } from './Radio'
import { Relay } from './Relay'
import { SupportRooms } from './SupportRooms'
import type { Tell } from './Tell'

export interface SimulatorOptions {
  /** Six digits. */
  pin?: string
  /** Versions of the module; the newest of its kind unless given. */
  firmware?: Partial<Firmware>
  /** The module is an older one, which encrypts nothing. */
  plain?: boolean
  /** The name of a file in simulator/coaches/; the usual one unless given. */
  coach?: string
  /** How many times as fast as the clock the coach lives. */
  pace?: number
  /**
   * How many ms a packet is on its way between phone and module: 40 or so over Bluetooth, more over a relay server, and none
   * unless given.
   */
  latency?: number
  /** Gets a line for everything that happens. */
  tell?: Tell
}

const HOST = '127.0.0.1'
/** In ms: how often the coach lives on. */
const BEAT = 100
const older = { ble: '2.10', stm: '0.43', wifi: '00.34', hardware: '01.00' }
const newest = { ble: '05.02', stm: '02.28', wifi: '01.16', hardware: '02.00' }

/** A coach with its module, and the servers outside it. They live until `stop`. */
export function simulate({
  pin = '908172',
  firmware,
  plain = false,
  coach: name = 'usual',
  pace = 1,
  tell = () => {},
}: SimulatorOptions = {}) {
  const coach = new Coach(tell, name)
  const module = new Module(coach.bus, coach.network, pin, { ...(plain ? older : newest), ...firmware }, tell, plain)
  module.files.keepConfiguration(coach.configuration)
  module.useStoredFilter()
  const cloud = new Cloud(module, coach, tell)
  const relay = new Relay(module, tell)
  const life = setInterval(() => coach.advance((pace * BEAT) / 1000), BEAT)
  return { coach, module, cloud, relay, stop: () => clearInterval(life) }
}

export type Simulator = Awaited<ReturnType<typeof startSimulator>>

/** The same for panels in a browser, on a free port unless one is given. It runs until `close`. */
export async function startSimulator({ port = 0, latency = 0, ...options }: SimulatorOptions & { port?: number } = {}) {
  const simulated = simulate(options)
  const { module, cloud, relay, stop } = simulated
  const server = createServer(async (request, response) => {
    const content = cloud.answer(request.url ?? '', await textOf(request))
    response.writeHead(content ? 200 : 404, { 'Content-Type': 'application/json' }).end(JSON.stringify(content ?? {}))
  })
  const sockets = new Server(server, {
    allowEIO3: true,
    serveClient: false,
    // A story may move the time of its page by minutes.
    pingTimeout: 600_000,
    // Bluetooth alone does without polling. What else has a socket is on the internet, as the relay server is.
    allowRequest: ({ url }, answer) => answer(null, relay.isUp || !url?.includes('transport=polling')),
  })
  let askedAt = 0
  const travel = (arrive: () => void) => (latency > 0 ? setTimeout(arrive, latency) : arrive())
  sockets.of('/ble').on('connection', phone => {
    const radio = new Radio(module, (type, message) => travel(() => phone.emit('bleMessage', { type, message })))
    phone.on('bleMessage', (request: BleRequest) => {
      askedAt = Date.now()
      travel(() => radio.receive(request))
    })
    phone.on('disconnect', () => radio.close())
  })
  sockets.of('/relay').on('connection', phone => {
    const connection = relay.connect(
      (event, told) => travel(() => phone.emit(event, told)),
      () => phone.disconnect(true),
    )
    phone.onAny((event, told) => travel(() => connection.receive(event, told)))
    phone.on('disconnect', () => relay.disconnect(connection))
  })
  const support = new SupportRooms(options.tell)
  sockets.of('/help').on('connection', panel => support.join(panel))
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, HOST, resolve)
  })

  const { port: openPort } = server.address() as AddressInfo
  const target = `http://${HOST}:${openPort}`
  return {
    ...simulated,
    support,
    port: openPort,
    /** In ms: for how long no phone has asked the module for anything over Bluetooth. */
    get silence(): number {
      return Date.now() - askedAt
    },
    /** What a server of the panel hands on to the simulator. */
    proxy: { '/simulator/': target, '/socket.io/': { target, ws: true } },
    async close(): Promise<void> {
      stop()
      await sockets.close()
    },
  }
}

/** What arrived, where the request is broken off. */
async function textOf(request: IncomingMessage): Promise<string> {
  let text = ''
  try {
    for await (const part of request.setEncoding('utf8')) text += part
  } catch {
    // Nobody waits for the answer.
  }
  return text
}
