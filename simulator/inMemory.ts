import { buildSettings } from '../app/build'
import defaultFilter from '../app/json/defaultFilter.json'
import { installBleSimulator } from '../app/link/BleSimulator'
import { createServices } from '../app/services'
import { MemoryPlatform, MemorySocket } from '../platform/memory'
import { type SimulatorOptions, simulate } from './index'
import type { Module } from './module/Module'
import { type BleRequest, Radio } from './Radio'

/** A panel beside a simulated coach whose module it knows, in one program and without a network. It is about to connect. */
export function simulateWithPanel(options?: SimulatorOptions) {
  const simulated = simulate(options)
  const { module, cloud } = simulated
  const stored = { BLEName: module.name, blePairedDevice: module.address }
  const platform = new MemoryPlatform({ stored, files: { 'defaultFilter.json': defaultFilter } })
  platform.credentials.set('blePinCode', module.guard.pin)
  platform.openSocket = url => new AirSocket(url, module)
  platform.fetch = async (address, { body } = {}) => {
    const content = cloud.answer(String(address), String(body))
    return Response.json(content ?? {}, { status: content ? 200 : 404 })
  }

  const servers = { fileStore: '/simulator/store', internetProbe: '/simulator/internet', mailRelay: '/simulator/mail' }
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
