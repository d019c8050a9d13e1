import { type OnanFaults, OnanGenerator } from '../../../classes/Power/OnanGenerator'
import type { PowerSvc } from './powerSvc'

export const onan = {
  /** Gives the coach an Onan generator, which knows its faults by name once their file has been read. */
  async populateOnanFaults(this: PowerSvc): Promise<void> {
    const { hvacSvc, platform, socketCanSvc } = this.services
    this.power.acPower ??= {}
    const generator = new OnanGenerator(this.power.acPower, hvacSvc)
    this.onan = generator
    try {
      const { faults } = (await platform.dataFile('onanFaults.json')) as { faults: OnanFaults }
      generator.faults = faults
      socketCanSvc.readAgain()
    } catch (error) {
      console.error('The faults of the generator could not be read', error)
    }
  },
}
