import { BleConstants } from '../../classes/BLE/BleConstants'
import type { Bus, BusNode } from '../bus'
import { fromText, toText, twoBytes } from '../bytes'
import type { Handler } from './Processor'
import type { Session } from './Session'

const {
  MESSAGE_IO_ENDPOINT_STM: STM,
  MESSAGE_IO_TYPE_STM_FW_UPDATE_STATUS: STATUS,
  MESSAGE_IO_STM_FW_UPDATE_STATUS_PREPARING: PREPARING,
  MESSAGE_IO_STM_FW_UPDATE_STATUS_DOWNLOADING: DOWNLOADING,
  MESSAGE_IO_STM_FW_UPDATE_STATUS_VERIFYING: VERIFYING,
  MESSAGE_IO_STM_FW_UPDATE_STATUS_INSTALLING: INSTALLING,
  MESSAGE_IO_STM_FW_UPDATE_STATUS_ERROR: ERROR,
} = BleConstants

export interface Firmware {
  ble: string
  stm: string
  wifi: string
  hardware: string
}

/** The letters before the versions in the name of a bundle. */
const parts = { N: 'ble', S: 'stm', E: 'wifi' } as const

/** What an update tells the phones, step by step. */
const course = [
  [PREPARING],
  ...[0, 25, 50, 75, 100].map(percent => [DOWNLOADING, percent]),
  ...[0, 50, 100].map(percent => [VERIFYING, percent]),
  [INSTALLING],
]

/** In ms: how long a step takes. */
const STEP = 500

/** Installs the bundle whose address a phone sends. The name of the bundle tells what is in it. */
export class FirmwareUpdate implements BusNode {
  /** What is wrong with the next bundle, in the words of the module: "stm checksum". */
  fault = ''
  #running: { versions: Partial<Firmware>; step: number; dueAt: number } | undefined

  constructor(
    readonly bus: Bus,
    readonly phones: () => Iterable<Session>,
    readonly isOnline: () => boolean,
    readonly install: (versions: Partial<Firmware>) => void,
  ) {
    bus.join(this)
  }

  readonly handlers: Record<number, Handler> = {
    [BleConstants.MESSAGE_IO_TYPE_STM_INITIATE_FIRMWARE_UPDATE]: (_, content) => {
      const versions = versionsIn(toText(content))
      if (Object.keys(versions).length) this.#running = { versions, step: 0, dueAt: this.bus.now }
      else this.#fail('http get file')
    },
  }

  live(): void {
    if (!this.#running || this.bus.now < this.#running.dueAt) return
    const { versions, step } = this.#running
    const [stage] = course[step] ?? []
    if (stage === DOWNLOADING && !this.isOnline()) {
      this.#fail('http get file')
    } else if (stage === VERIFYING && this.fault) {
      this.#fail(this.fault)
      this.fault = ''
    } else if (step < course.length) {
      this.#tell(course[step])
      this.#running = { versions, step: step + 1, dueAt: this.bus.now + STEP }
    } else {
      this.#running = undefined
      this.install(versions)
    }
  }

  #fail(error: string): void {
    this.#running = undefined
    this.#tell([ERROR, ...fromText(error)])
  }

  #tell(status: number[]): void {
    for (const phone of this.phones()) phone.send(STM, [...twoBytes(STATUS), ...status])
  }
}

/** "vardane_bundle_N05.02_S02.28_E01.16.qpk" */
function versionsIn(address: string): Partial<Firmware> {
  const found = address.matchAll(/_([NSE])(\d\d\.[\da-z]+)/g)
  return Object.fromEntries([...found].map(([, letter, version]) => [parts[letter as keyof typeof parts], version]))
}
