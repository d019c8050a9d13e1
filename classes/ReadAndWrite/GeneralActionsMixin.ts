import { Utilities } from '../../common/Utilities'
import type { BleConnection } from '../BLE/BleConnection'
import { BleConstants } from '../BLE/BleConstants'
import { ConnectionBasedAction } from './ConnectionBasedAction'
import { exchange } from './exchange'
import type { LinkEventArgs } from './LinkEvents'
import { statusText } from './messageIoReaders'
import type { Ticket } from './TicketDispenser'

const { MESSAGE_IO_STM_PROPERTY_ETHERNET_DEVICE: GATEWAYS } = BleConstants

/** Has the module replay the state of the coach, again and again until what the caller waits for is there. */
class GetCurrentStateAction extends ConnectionBasedAction {
  #retry = this.link.timers.create()

  constructor(link: BleConnection, patience: number, request: () => Promise<void>, isComplete = () => true) {
    super(link, undefined, patience * ConnectionBasedAction.DEFAULT_TIMEOUT)
    this.on('start', request)
      .on('getCurrentStateDone', ({ resolve, reject }) => {
        if (isComplete()) resolve()
        else this.#retry.after(Utilities.getRandomIntInclusive(250, 1000), () => request().catch(reject))
      })
      .on('end', () => this.#retry.stop())
  }
}

/** The plain link tells the IR gateways one by one, between two markers. */
class GetGlobalCacheDeviceListAction extends ConnectionBasedAction<string[]> {
  #devices: string[] | undefined

  constructor(link: BleConnection, ticket: Ticket) {
    super(link, ticket, ConnectionBasedAction.DEFAULT_TIMEOUT)
    this.on('start', () => link.sendGetGlobalCacheDeviceList(ticket))
      .on('getGlobalCacheDeviceListStart', () => {
        this.#devices = []
      })
      .on('globalCacheDevice', ({ args }) => {
        this.#devices?.push(args as string)
      })
      .on('getGlobalCacheDeviceListEnd', ({ resolve }) => {
        // Without its beginning the list is asked for once more.
        if (!this.#devices) return link.sendGetGlobalCacheDeviceList(ticket)
        resolve(this.#devices)
      })
  }
}

type IrGateway = Exclude<LinkEventArgs<'globalCacheDevice'>, string>

/** Whether a message is about a property: several may be under way at the same time. */
const concerns = (link: BleConnection, id: number) => (message: Uint8Array) => link.readUInt16(message, 2) === id

/** Has the module start, continue or stop to repeat a frame, as the payload says. Each has a reply of its own. */
function intervalMessage(
  reply: 'intervalParamStartReply' | 'intervalParamContinueReply' | 'intervalParamStopMessageReply',
) {
  return function (
    this: BleConnection,
    ticket: Ticket,
    paramID: number,
    payload: Iterable<number>,
  ): Promise<Uint8Array> {
    const request = () => this.sendSetIntervalMessage(ticket, paramID, payload)
    return exchange(this, 6, request, reply, concerns(this, paramID))
  }
}

/** How long the module has for its answers, as multiples of the usual time-out. */
interface Patience {
  /** For a value that it knows. */
  value: number
  registration: number
  /** For all that it knows of the coach. */
  state: number
}

const operations = ({ value, registration, state }: Patience) => ({
  getBleVersion(this: BleConnection, ticket: Ticket): Promise<string> {
    return exchange(this, value, () => this.sendGetBleVersion(ticket), 'bleVersion')
  },

  getStmVersion(this: BleConnection, ticket: Ticket): Promise<string> {
    return exchange(this, value, () => this.sendGetStmVersion(ticket), 'stmVersion')
  },

  getWifiVersion(this: BleConnection, ticket: Ticket): Promise<string> {
    return exchange(this, value, () => this.sendGetEspWifiVersion(ticket), 'wifiVersion')
  },

  getHwVersion(this: BleConnection, ticket: Ticket): Promise<string> {
    return exchange(this, value, () => this.sendGetHwVersion(ticket), 'hwVersion')
  },

  /** Fails when the module refuses the PIN. */
  async setPin(this: BleConnection, ticket: Ticket, pin: string): Promise<void> {
    const changed = await exchange(this, value, () => this.sendSetPin(ticket, pin), 'pinChanged')
    if (typeof changed !== 'string' && changed.result !== BleConstants.STATUS_OK) throw statusText(changed.result)
  },

  getPin(this: BleConnection, ticket: Ticket): Promise<string> {
    return exchange(this, value, () => this.sendGetPin(ticket), 'pin')
  },

  // The module repeats a CAN frame by itself, as long as it is told to continue. `paramID` is one of its three slots.

  startIntervalMessage: intervalMessage('intervalParamStartReply'),
  continueIntervalMessage: intervalMessage('intervalParamContinueReply'),
  stopIntervalMessage: intervalMessage('intervalParamStopMessageReply'),

  getParamater(this: BleConnection, ticket: Ticket, paramID: number): Promise<Uint8Array> {
    const request = () => this.sendStmGetProperty(ticket, paramID)
    return exchange(this, 6, request, 'intervalParamInfo', concerns(this, paramID))
  },

  /** What the module keeps in one of its five places for IR gateways. */
  getGlobalCacheDevice(this: BleConnection, ticket: Ticket, index: number): Promise<IrGateway> {
    const request = () => this.sendStmGetProperty(ticket, GATEWAYS[index])
    return exchange(this, value, request, 'globalCacheDevice') as Promise<IrGateway>
  },

  /** The addresses of the IR gateways that the module knows. */
  async getGlobalCacheDeviceList(this: BleConnection, ticket: Ticket): Promise<string[]> {
    if (this.type === 'connectionTypeLegacy') return new GetGlobalCacheDeviceListAction(this, ticket).start()
    const addresses: string[] = []
    for (const index of GATEWAYS.keys()) {
      const device = await this.getGlobalCacheDevice(ticket, index)
      if (device.status === 'filled') addresses.push(device.ipAddress)
    }
    return addresses
  },

  /** Fails with the answer when the module refuses the phone. One that it knows already is welcome. */
  async registerGuid(
    this: BleConnection,
    ticket: Ticket,
    friendlyName: string,
    guid: string,
  ): Promise<{ status: string }> {
    const answer = await exchange(
      this,
      registration,
      () => this.sendStmRegisterGuid(ticket, friendlyName, guid),
      'registerGuidResponse',
    )
    if (answer.status !== 'success') throw answer
    return answer
  },

  /** Every frame that the module forwards comes once more. */
  getCurrentState(this: BleConnection, ticket: Ticket, isComplete?: () => boolean): Promise<void> {
    return new GetCurrentStateAction(this, state, () => this.sendGetCurrentState(ticket), isComplete).start()
  },

  /** `dgn` is hex. */
  getCurrentStateByDgn(this: BleConnection, ticket: Ticket, dgn: string): Promise<void> {
    return new GetCurrentStateAction(this, state, () => this.sendGetCurrentStateByDgn(ticket, dgn)).start()
  },

  getServerConnectionStatus(this: BleConnection, ticket: Ticket): Promise<LinkEventArgs<'serverConnectionStatus'>> {
    return exchange(this, value, () => this.sendStmGetConnectionStatus(ticket), 'serverConnectionStatus')
  },
})

export type GeneralActions = ReturnType<typeof operations>

/** Operations for links whose modules are given so long. */
export const generalActions = (patience: Patience) => ({
  mixin(connection: BleConnection): void {
    Object.assign(connection, operations(patience))
  },
})

/** What the app asks of the module from day to day. */
export const GeneralActionsMixin = generalActions({ value: 2, registration: 2, state: 5 })
