import type { Timer, Timers } from '../../common/timers'
import type { BleCentral, BleDevice, BleError, Platform, Socket } from '../../platform/Platform'
import type { Services } from '../services'

/** In ms: what the simulator itself takes to answer, and how long it waits for the module's side. */
const OWN_ANSWER = 60
const PATIENCE = 5000
const CONNECT_PATIENCE = 30_000
const GOODBYE_PATIENCE = 1000

/** Stands for whatever modules there are. */
const ALL_MODULES = 'vardanes'

/** Somebody who waits for an answer. */
interface Slot {
  succeeded: (result: unknown) => void
  failed?: (error: BleError) => void
  /** Further answers follow the first. */
  stays?: boolean
}

interface BleMessage {
  /** The name of the slot that it answers. */
  type: string
  message: object
}

/**
 * Bluetooth of a panel that has none, as in a browser: a program on the same machine plays the modules.
 *
 * There is one slot per kind of question: a new question takes the place of one that is still waiting.
 */
export class BleSimulator implements BleCentral {
  #socket: Socket | undefined
  #slots = new Map<string, Slot>()
  #timeouts = new Map<string, Timer>()

  constructor(
    readonly address: string,
    readonly platform: Pick<Platform, 'openSocket'>,
    readonly timers: Timers,
  ) {}

  /** The adapter counts as on for as long as the other program can be reached. */
  initialize: BleCentral['initialize'] = reported => {
    const socket = this.platform.openSocket(this.address, { transports: ['websocket'] })
    socket.on('connect', () => {
      socket.emit('setIdentity', { type: 'phone-simulator' })
      reported({ status: 'enabled' })
    })
    for (const event of ['disconnect', 'connect_error', 'connect_timeout', 'error']) {
      socket.on(event, reason => {
        console.error(`BLE simulator: ${event}`, reason)
        reported({ status: 'disabled' })
      })
    }
    socket.on('bleMessage', ({ type, message }: BleMessage) => this.#answer(type, message))
    this.#socket = socket
  }

  enable: BleCentral['enable'] = (_, failed) => {
    this.timers.after(OWN_ANSWER, () => failed({ error: 'enable', message: 'Start the simulator' }))
  }

  bluetoothPermission: BleCentral['bluetoothPermission'] = async () => 'granted'

  hasPermission: BleCentral['hasPermission'] = succeeded => {
    this.timers.after(OWN_ANSWER, () => succeeded({ hasPermission: true }))
  }

  requestPermission: BleCentral['requestPermission'] = succeeded => {
    this.timers.after(OWN_ANSWER, () => succeeded({ requestPermission: true }))
  }

  startScan: BleCentral['startScan'] = (reported, failed) => {
    this.timers.after(OWN_ANSWER, () => reported({ status: 'scanStarted' }))
    this.#wait('_scanResult', { succeeded: reported as Slot['succeeded'], failed, stays: true })
    this.#limit('_scanResult', PATIENCE, { error: 'startScan' })
    this.#send('scan', ALL_MODULES)
  }

  stopScan: BleCentral['stopScan'] = succeeded => {
    this.#forget('_scanResult')
    this.timers.after(OWN_ANSWER, () => succeeded({ status: 'scanStopped' }))
  }

  connect: BleCentral['connect'] = (reported, failed, device) => {
    this.#ask('connect', reported, failed, device, { timeout: CONNECT_PATIENCE })
    // A link that is lost is reported to whoever asked for it.
    this.#wait('_disconnectResult', { succeeded: reported as Slot['succeeded'] })
  }

  requestConnectionPriority: BleCentral['requestConnectionPriority'] = (...question) =>
    this.#ask('requestConnectionPriority', ...question)

  discover: BleCentral['discover'] = (...question) => this.#ask('discover', ...question)

  subscribe: BleCentral['subscribe'] = (reported, failed, where) => {
    this.#ask('subscribe', reported, failed, where, { place: `[${where.characteristic}]`, stays: true })
  }

  unsubscribe: BleCentral['unsubscribe'] = (succeeded, failed, where) => {
    const place = `[${where.characteristic}]`
    this.#forget(`_subscribeResult${place}`)
    this.#ask('unsubscribe', succeeded, failed, where, { place })
  }

  write: BleCentral['write'] = (...question) => this.#ask('write', ...question)

  disconnect: BleCentral['disconnect'] = (succeeded, failed, device) => {
    const otherwise = { status: 'disconnected', address: device.address }
    this.#ask('disconnect', succeeded, failed, device, { timeout: GOODBYE_PATIENCE, otherwise })
  }

  close: BleCentral['close'] = (succeeded, failed, device) => {
    const otherwise = { status: 'closed', address: device.address }
    this.#ask('close', succeeded, failed, device, { timeout: GOODBYE_PATIENCE, otherwise })
  }

  /** Asks a module. Without an answer in time, `otherwise` counts as the answer. */
  #ask<Result>(
    type: string,
    succeeded: (result: Result) => void,
    failed: (error: BleError) => void,
    parameters: BleDevice,
    { place = '', stays = false, timeout = PATIENCE, otherwise = { error: type } as object } = {},
  ): void {
    const name = `_${type}Result${place}`
    this.#wait(name, { succeeded: succeeded as Slot['succeeded'], failed, stays })
    this.#limit(name, timeout, otherwise)
    this.#send(type, parameters.address, parameters)
  }

  #send(type: string, dest: string, message?: BleDevice): void {
    this.#socket?.emit('bleMessage', { source: this.#socket.id, dest, type, message })
  }

  #wait(name: string, slot: Slot): void {
    this.#forget(name)
    this.#slots.set(name, slot)
  }

  #limit(name: string, ms: number, otherwise: object): void {
    this.#timeouts.set(
      name,
      this.timers.after(ms, () => this.#answer(name, otherwise)),
    )
  }

  #forget(name: string): void {
    this.#slots.delete(name)
    this.#timeouts.get(name)?.stop()
    this.#timeouts.delete(name)
  }

  #answer(name: string, result: object): void {
    const slot = this.#slots.get(name)
    if (!slot) return
    this.#forget(name)
    if (slot.stays) this.#slots.set(name, slot)
    if ('error' in result) slot.failed?.(result as BleError)
    else slot.succeeded(result)
  }
}

/** Gives a panel without Bluetooth the simulated one, and with it the phone that the link then takes itself to be on. */
export function installBleSimulator({ platform, timers }: Services): void {
  if (platform.device.platform !== 'web') return
  const address = import.meta.env.HALVORN_BLE_SIMULATOR ?? '/ble'
  platform.ble = new BleSimulator(address, platform, timers)
  Object.assign(platform.device, { name: 'Simulator', platform: 'android', osVersion: '9.0.0' })
}
