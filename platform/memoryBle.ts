/*
 * Plays a Bluetooth adapter and its devices in memory, behind the same callbacks as the real
 * plugin. Each operation that reports through callbacks passes through `#answer`, which records it
 * and then succeeds, fails or stays silent as `faults` says. The callbacks of the adapter, the
 * scan, the link and the subscriptions are kept, so that a test can later report through them with
 * `adapterIs`, `find`, `loseLink` and `notify`.
 */
import { Utilities } from '../common/Utilities'
import type { AdapterStatus, BleCentral, BleError, BleService, PermissionState, ScanResult } from './Platform'

/**
 * The permission is left out because it is returned as a promise: it is neither recorded in
 * `asked` nor open to a fault.
 */
type Operation = Exclude<keyof BleCentral, 'bluetoothPermission'>
type Answer<Result> = (result: Result) => void

/**
 * Bluetooth whose devices are the test: whatever is asked succeeds at once, unless `faults` names an error for it or
 * "silence". `services` are those of every device, `written` gets what is written to it.
 */
export class MemoryBle implements BleCentral {
  asked: [operation: Operation, parameters: unknown][] = []
  faults: Partial<Record<Operation, BleError | 'silence'>> = {}
  permission: PermissionState = 'granted'
  services: BleService[] = []
  written: (characteristic: string, bytes: Uint8Array) => void = () => {}

  #adapter: Answer<AdapterStatus> | undefined
  #scan: Answer<ScanResult> | undefined
  #link: Answer<{ status: 'disconnected' }> | undefined
  /**
   * By characteristic alone, so a second subscription to the same one replaces the first, whatever
   * the device.
   */
  #subscribed = new Map<string, Answer<{ status: 'subscribedResult'; value: string }>>()
  /** Those who wait for an answer that does not come. */
  #waiting: Answer<BleError>[] = []

  initialize: BleCentral['initialize'] = (reported, failed, options) => {
    this.#adapter = reported
    this.#answer('initialize', reported, failed, options, { status: 'enabled' })
  }

  enable: BleCentral['enable'] = (done, failed) => this.#answer('enable', done, failed, undefined, {})

  bluetoothPermission: BleCentral['bluetoothPermission'] = async () => this.permission

  hasPermission: BleCentral['hasPermission'] = (done, failed) => {
    this.#answer('hasPermission', done, failed, undefined, { hasPermission: this.permission === 'granted' })
  }

  requestPermission: BleCentral['requestPermission'] = (done, failed) => {
    // A refusal is still a success of the call: with "denied", `done` gets `requestPermission:
    // false` and `failed` isn't called.
    this.#answer('requestPermission', done, failed, undefined, { requestPermission: this.permission === 'granted' })
  }

  startScan: BleCentral['startScan'] = (reported, failed) => {
    this.#scan = reported
    this.#answer('startScan', reported, failed, undefined, { status: 'scanStarted' })
  }

  stopScan: BleCentral['stopScan'] = (done, failed) => {
    this.#answer('stopScan', done, failed, undefined, { status: 'scanStopped' })
  }

  connect: BleCentral['connect'] = (reported, failed, device) => {
    // Kept because this one callback reports twice: "connected" now, and "disconnected" when
    // `loseLink` is called.
    this.#link = reported
    this.#answer('connect', reported, failed, device, { status: 'connected' })
  }

  requestConnectionPriority: BleCentral['requestConnectionPriority'] = (done, failed, device) => {
    this.#answer('requestConnectionPriority', done, failed, device, {})
  }

  discover: BleCentral['discover'] = (done, failed, device) => {
    this.#answer('discover', done, failed, device, { services: this.services })
  }

  subscribe: BleCentral['subscribe'] = (reported, failed, where) => {
    this.#subscribed.set(where.characteristic, reported)
    this.#answer('subscribe', reported, failed, where, { status: 'subscribed' })
  }

  unsubscribe: BleCentral['unsubscribe'] = (done, failed, where) => {
    this.#subscribed.delete(where.characteristic)
    this.#answer('unsubscribe', done, failed, where, {})
  }

  write: BleCentral['write'] = (done, failed, what) => {
    // The bytes arrive decoded and before `done` is called. With any fault, "silence" included,
    // nothing arrives.
    if (!this.faults.write) this.written(what.characteristic, Utilities.encodedStringToBytes(what.value))
    this.#answer('write', done, failed, what, {})
  }

  disconnect: BleCentral['disconnect'] = (done, failed, device) => {
    // Whatever was still silent fails first, so that no caller waits on a link that has ended.
    this.#failWaiting()
    this.#answer('disconnect', done, failed, device, {})
  }

  close: BleCentral['close'] = (done, failed, device) => this.#answer('close', done, failed, device, {})

  /** The names of what was asked for. */
  get operations(): Operation[] {
    return this.asked.map(([operation]) => operation)
  }

  adapterIs(status: string): void {
    this.#adapter?.({ status })
  }

  find(device: Omit<ScanResult, 'status'>): void {
    this.#scan?.({ status: 'scanResult', ...device })
  }

  notify(characteristic: string, bytes: Iterable<number>): void {
    // Does nothing where nobody is subscribed. The bytes are encoded as text, as a subscriber gets
    // them from the plugin.
    this.#subscribed.get(characteristic)?.({ status: 'subscribedResult', value: Utilities.bytesToEncodedString(bytes) })
  }

  loseLink(): void {
    this.#failWaiting()
    this.#link?.({ status: 'disconnected' })
  }

  #failWaiting(): void {
    // Emptied before the first call, so that an operation which a callback starts anew isn't
    // failed in the same round.
    for (const failed of this.#waiting.splice(0)) failed({ error: 'disconnected' })
  }

  #answer<Result>(
    operation: Operation,
    succeeded: Answer<Result>,
    failed: Answer<BleError>,
    parameters: unknown,
    result: Result,
  ): void {
    this.asked.push([operation, parameters])
    // Read at the time of asking: a fault that is set afterwards doesn't change an answer already
    // on its way.
    const fault = this.faults[operation]
    if (fault === 'silence') this.#waiting.push(failed)
    else queueMicrotask(() => (fault ? failed(fault) : succeeded(result)))
  }
}
