import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Server } from 'socket.io'
import { AirSocket } from './AirSocket'
import { Cloud } from './Cloud'
import { Coach } from './coach/Coach'
import type { Tell } from './console'
import { Module, type ModuleOptions } from './module/Module'
import { Radio, type Request } from './Radio'

export interface SimulatorOptions extends Partial<ModuleOptions> {
  /** Gets a line for everything that happens. */
  tell?: Tell
}

const HOST = '127.0.0.1'
/** In ms: how often the coach is told how late it is. */
const BEAT = 100
const newest = { ble: '05.02', stm: '02.28', wifi: '01.16', hardware: '02.00' }

/** A coach with its module and the servers outside, for whoever runs in the same program. It lives until `stop`. */
export function simulate({ pin = '908172', firmware = newest, tell = () => {} }: SimulatorOptions = {}) {
  const coach = new Coach(tell)
  const module = new Module(coach.bus, { pin, firmware }, tell)
  const cloud = new Cloud(module, tell)
  const time = setInterval(() => coach.advance(BEAT / 1000), BEAT)
  return {
    coach,
    module,
    cloud,
    /** For the platform of a panel. */
    openSocket: (url: string) => new AirSocket(url, module),
    stop: () => clearInterval(time),
  }
}

export type Simulator = Awaited<ReturnType<typeof startSimulator>>

/** The same for panels in a browser, on a free port unless one is given. It runs until `close`. */
export async function startSimulator({ port = 0, ...options }: SimulatorOptions & { port?: number } = {}) {
  const simulated = simulate(options)
  const { module, cloud, stop } = simulated
  const server = createServer((request, response) => {
    cloud.answer(request, response).catch(() => response.destroy())
  })
  const sockets = new Server(server, { allowEIO3: true, serveClient: false })
  sockets.of('/ble').on('connection', phone => {
    const radio = new Radio(module, (type, message) => phone.emit('bleMessage', { type, message }))
    phone.on('bleMessage', (request: Request) => radio.receive(request))
    phone.on('disconnect', () => radio.close())
  })
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, HOST, resolve)
  })

  const { port: openPort } = server.address() as AddressInfo
  const target = `http://${HOST}:${openPort}`
  return {
    ...simulated,
    port: openPort,
    /** What a server of the panel hands on to the simulator. */
    proxy: { '/simulator/': target, '/socket.io/': { target, ws: true } },
    async close(): Promise<void> {
      stop()
      await sockets.close()
    },
  }
}
