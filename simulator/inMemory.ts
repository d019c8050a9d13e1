import { buildSettings } from '../app/build'
import defaultFilter from '../app/json/defaultFilter.json'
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
/** In ms. Each message takes the same, so that they arrive in their order. */
const MOMENT = 1

/** A panel beside a simulated coach whose module it knows, in one program and without a network. It is about to connect. */
export function simulateWithPanel(options?: SimulatorOptions) {
  const simulated = simulate(options)
  const { module, cloud, relay } = simulated
  const stored = { BLEName: module.name, blePairedDevice: module.address }
  const files = { 'defaultFilter.json': defaultFilter, 'onanFaults.json': onanFaults, ...irCodes }
  const platform = new MemoryPlatform({ stored, files })
  platform.credentials.set('blePinCode', module.guard.pin)
  platform.openSocket = url => (url === RELAY ? new RelaySocket(url, relay) : new AirSocket(url, module))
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
  return { ...simulated, panel, platform }
}

/** The panel's socket to the module. */
class AirSocket extends MemorySocket {
  #radio: Radio

  constructor(url: string, module: Module) {
    super(url)
    this.#radio = new Radio(module, (type, message) => this.receive('bleMessage', { type, message }))
    queueMicrotask(() => this.receive('connect'))
  }

  override emit(event: string, request: BleRequest): void {
    if (event === 'bleMessage') this.#radio.receive(request)
  }
}

/** Its socket to the relay server, over which everything takes a moment. */
class RelaySocket extends MemorySocket {
  #phone: RelayPhone | undefined
  #opening: ReturnType<typeof setTimeout>

  constructor(
    url: string,
    readonly relay: Relay,
  ) {
    super(url)
    this.#opening = setTimeout(() => this.#open(), MOMENT)
  }

  override emit(event: string, told: unknown): void {
    setTimeout(() => this.#phone?.receive(event, told), MOMENT)
  }

  override close(): void {
    clearTimeout(this.#opening)
    const phone = this.#phone
    if (phone) setTimeout(() => this.relay.disconnect(phone), MOMENT)
    super.close()
  }

  #open(): void {
    if (!this.relay.isUp) {
      this.receive('connect_error')
      return
    }
    this.receive('connect')
    this.#phone = this.relay.connect(
      (event, told) => setTimeout(() => this.receive(event, told), MOMENT),
      () => this.close(),
    )
  }
}
