import type { DgnSvc } from './dgnSvc'

/** A technician's tool: orders one module of the coach to clear its EEPROM. */
export const eepromClear = {
  async clearEprom(this: DgnSvc, instance: string): Promise<void> {
    const { SocketSvc, build, platform } = this.services
    const code = build.epromClearCode.match(/[\da-f]{2}/gi) ?? []
    if (code.length !== 7 || !/^[\da-f]{1,2}$/i.test(instance)) {
      console.warn('No EEPROM is cleared without the clear code and an instance of one or two hex digits')
      return
    }
    const agreed = await platform.dialogs.confirm(
      'Clearing EPROM may cause issues with your coach. Only use it if directed to by a technician.',
    )
    if (!agreed) return
    const [byte0, ...rest] = code
    const [byte2, byte3, byte4, byte5, byte6, byte7] = rest
    // The clear code stays out of the log, which support may be reading.
    console.log(`The module ${instance} is told to clear its EEPROM`)
    SocketSvc.sendCAN({
      canID: '0x19FED900',
      byte0,
      byte1: instance,
      byte2,
      byte3,
      byte4,
      byte5,
      byte6,
      byte7,
      isSecret: true,
    })
  },
}
