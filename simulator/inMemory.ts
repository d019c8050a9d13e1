import { buildSettings } from '../app/build'
import defaultFilter from '../app/json/defaultFilter.json'
import floorPlan from '../app/json/floorPlan.json'
import onanFaults from '../app/json/onanFaults.json'
import { installBleSimulator } from '../app/link/BleSimulator'
import { createServices } from '../app/services'
import { MemoryPlatform, MemorySocket } from '../platform/memory'
import { type SimulatorOptions, simulate } from './index'
import { irCodes } from './irCodes'
import type { Module } from './module/Module'
import { type BleRequest, Radio } from './Radio'
import type { Relay, RelayPhone } from './Relay'

const RELAY = '/relay'
/** In ms: what a message takes to the relay server at least. All take the same, so that they arrive in their order. */
const MOMENT = 1

/** A panel beside a simulated coach whose module it knows, in one program and without a network. It is about to connect. */
export function simulateWithPanel({ latency = 0, ...options }: SimulatorOptions = {}) {
  const simulated = simulate(options)
  const phone = () => phoneBeside(simulated, latency)
  return { ...simulated, ...phone(), anotherPhone: phone }
}

/** Every packet between phone and module takes `latency` ms. */
function phoneBeside({ module, cloud, relay }: ReturnType<typeof simulate>, latency: number) {
  const stored = { BLEName: module.name, blePairedDevice: module.address }
  const files = {
    'defaultFilter.json': defaultFilter,
    'onanFaults.json': onanFaults,
    'floorPlan.json': floorPlan,
    ...irCodes,
  }
  const platform = new MemoryPlatform({ stored, files })
  platform.credentials.set('blePinCode', module.guard.pin)
  platform.openSocket = url =>
    url === RELAY ? new RelaySocket(url, relay, latency || MOMENT) : new AirSocket(url, module, latency)
  platform.fetch = async (address, { body } = {}) => {
    const content = cloud.answer(String(address), String(body))
    return Response.json(content ?? {}, { status: content ? 200 : 404 })
  }

  const servers = {
    relayServer: RELAY,
    fileStore: '/simulator/store',
    internetProbe: '/simulator/internet',
    mailRelay: '/simulator/mail',
  }
  const panel = createServices({ platform, build: { ...buildSettings, ...servers, statusServer: '/simulator/status' } })
  installBleSimulator(panel)
  // Reading a service creates it.
  Object.values(panel)
  platform.raise('ready')
  return { panel, platform }
}

/** The panel's socket to the module. */
class AirSocket extends MemorySocket {
  #radio: Radio

  constructor(
    url: string,
    module: Module,
    readonly latency: number,
  ) {
    super(url)
    this.#radio = new Radio(module, (type, message) => {
      this.#travel(() => this.receive('bleMessage', { type, message }))
    })
    queueMicrotask(() => this.receive('connect'))
  }

  override emit(event: string, request: BleRequest): void {
    if (event === 'bleMessage') this.#travel(() => this.#radio.receive(request))
  }

  #travel(arrive: () => void): void {
    if (this.latency) setTimeout(arrive, this.latency)
    else arrive()
  }
}

/** Its socket to the relay server, over which everything takes a moment. */
class RelaySocket extends MemorySocket {
  #phone: RelayPhone | undefined
  #opening: ReturnType<typeof setTimeout>

  constructor(
    url: string,
    readonly relay: Relay,
    /** In ms. */
    readonly latency: number,
  ) {
    super(url)
    this.#opening = setTimeout(() => this.#open(), latency)
  }

  override emit(event: string, told: unknown): void {
    setTimeout(() => this.#phone?.receive(event, told), this.latency)
  }

  override close(): void {
    clearTimeout(this.#opening)
    const phone = this.#phone
    if (phone) setTimeout(() => this.relay.disconnect(phone), this.latency)
    super.close()
  }

  #open(): void {
    if (!this.relay.isUp) {
      this.receive('connect_error')
      return
    }
    this.receive('connect')
    this.#phone = this.relay.connect(
      (event, told) => setTimeout(() => this.receive(event, told), this.latency),
      () => this.close(),
    )
  }
}
