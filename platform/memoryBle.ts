import { Utilities } from '../app/core/Utilities'
import type {
  AdapterStatus,
  BleCentral,
  BleCharacteristic,
  BleDevice,
  BleError,
  BleService,
  PermissionState,
  ScanResult,
} from './Platform'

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
  #subscribed = new Map<string, Answer<{ status: 'subscribedResult'; value: string }>>()
  /** Those who wait for an answer that does not come. */
  #waiting: Answer<BleError>[] = []

  initialize(reported: Answer<AdapterStatus>, failed: Answer<BleError>, parameters: unknown): void {
    this.#adapter = reported
    this.#answer('initialize', reported, failed, parameters, { status: 'enabled' })
  }

  enable(done: Answer<unknown>, failed: Answer<BleError>): void {
    this.#answer('enable', done, failed, undefined, {})
  }

  async bluetoothPermission(): Promise<PermissionState> {
    return this.permission
  }

  hasPermission(done: Answer<{ hasPermission: boolean }>, failed: Answer<BleError>): void {
    this.#answer('hasPermission', done, failed, undefined, { hasPermission: this.permission === 'granted' })
  }

  requestPermission(done: Answer<{ requestPermission: boolean }>, failed: Answer<BleError>): void {
    this.#answer('requestPermission', done, failed, undefined, { requestPermission: this.permission === 'granted' })
  }

  startScan(reported: Answer<{ status: 'scanStarted' } | ScanResult>, failed: Answer<BleError>): void {
    this.#scan = reported
    this.#answer('startScan', reported, failed, undefined, { status: 'scanStarted' })
  }

  stopScan(done: Answer<{ status: string }>, failed: Answer<BleError>): void {
    this.#answer('stopScan', done, failed, undefined, { status: 'scanStopped' })
  }

  connect(
    reported: Answer<{ status: 'connected' | 'disconnected' }>,
    failed: Answer<BleError>,
    device: BleDevice,
  ): void {
    this.#link = reported
    this.#answer('connect', reported, failed, device, { status: 'connected' })
  }

  requestConnectionPriority(done: Answer<unknown>, failed: Answer<BleError>, device: BleDevice): void {
    this.#answer('requestConnectionPriority', done, failed, device, {})
  }

  discover(done: Answer<{ services: BleService[] }>, failed: Answer<BleError>, device: BleDevice): void {
    this.#answer('discover', done, failed, device, { services: this.services })
  }

  subscribe(
    reported: Answer<{ status: 'subscribed' } | { status: 'subscribedResult'; value: string }>,
    failed: Answer<BleError>,
    where: BleCharacteristic,
  ): void {
    this.#subscribed.set(where.characteristic, reported)
    this.#answer('subscribe', reported, failed, where, { status: 'subscribed' })
  }

  unsubscribe(done: Answer<unknown>, failed: Answer<BleError>, where: BleCharacteristic): void {
    this.#subscribed.delete(where.characteristic)
    this.#answer('unsubscribe', done, failed, where, {})
  }

  write(done: Answer<unknown>, failed: Answer<BleError>, what: BleCharacteristic & { value: string }): void {
    if (!this.faults.write) this.written(what.characteristic, Utilities.encodedStringToBytes(what.value))
    this.#answer('write', done, failed, what, {})
  }

  disconnect(done: Answer<unknown>, failed: Answer<BleError>, device: BleDevice): void {
    this.#failWaiting()
    this.#answer('disconnect', done, failed, device, {})
  }

  close(done: Answer<unknown>, failed: Answer<BleError>, device: BleDevice): void {
    this.#answer('close', done, failed, device, {})
  }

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
    this.#subscribed.get(characteristic)?.({ status: 'subscribedResult', value: Utilities.bytesToEncodedString(bytes) })
  }

  loseLink(): void {
    this.#failWaiting()
    this.#link?.({ status: 'disconnected' })
  }

  #failWaiting(): void {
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
    const fault = this.faults[operation]
    if (fault === 'silence') this.#waiting.push(failed)
    else queueMicrotask(() => (fault ? failed(fault) : succeeded(result)))
  }
}
