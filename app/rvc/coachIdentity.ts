import type { CanData } from '../../common/can'
import type { SocketCanSvc } from './socketCanSvc'

/** Coaches built to order, by the two numbers with which they announce themselves. */
const customCoaches: Record<string, string> = {
  '0 1': '52936',
  '0 2': '',
  '0 3': '',
  '0 4': '61457',
  '0 5': '40718',
  '1 1': 'colorScreen',
  '11 1': '39154',
}

/** Which coach this is: it says so by itself (FACF), or in configuration variables of bank 1 (5FCE). */
export const coachIdentity = {
  /** Asks for the variables once the coach has had time to speak, and shows an error while nobody knows the coach. */
  startIdentification(this: SocketCanSvc): void {
    const { SocketSvc, configLoaderSvc, timers } = this.services
    this.requestIdentity()
    configLoaderSvc.validCoachID = timers.every(25_000, () => {
      const unknown = Boolean(configLoaderSvc.coachIdError)
      SocketSvc.setShowCoachIdError(unknown)
      configLoaderSvc.showMFPButton = unknown
      if (unknown) configLoaderSvc.noCoachIdYet++
    })
  },

  requestIdentity(this: SocketCanSvc): void {
    const { configLoaderSvc, timers } = this.services
    timers.after(30_000, () => {
      const busy = configLoaderSvc.writingConfig || configLoaderSvc.writeLocked
      if (busy) timers.after(30_000, () => this.requestIdentity())
      else configLoaderSvc.requestSecondaryCoachId()
    })
  },

  /** The coach is the one of last time, until it says something else. */
  replayCoachId(this: SocketCanSvc): void {
    const { configLoaderSvc, platform } = this.services
    const stored = platform.storage.get('floorplanID')
    if (stored) configLoaderSvc.setFloorPlan(stored.split(',').map(byte => Number.parseInt(byte, 10)))
  },

  readCoachId(this: SocketCanSvc, key: string, data: CanData): void {
    const { configLoaderSvc, platform } = this.services
    if (configLoaderSvc.hasCustomID) return
    if (data[0] === 0x49 && data[1] === 0xcc) {
      this.readCustomCoach(data)
    } else if (key === 'FACF') {
      platform.storage.set('floorplanID', data.join())
      configLoaderSvc.setFloorPlan(data)
    } else {
      this.readIdentityVariable(data)
    }
  },

  readCustomCoach(this: SocketCanSvc, data: CanData): void {
    const { RootState, configLoaderSvc } = this.services
    const floorPlan = `${data[2]} ${data[3]}`
    const name = customCoaches[floorPlan]
    console.log(`Custom Coach: ${RootState.customCoach} ${name}`)
    if (name === undefined || RootState.customCoach === `CSTM: ${name}`) return
    RootState.customCoach = `CSTM: ${name}`
    RootState.customFP = floorPlan
    configLoaderSvc.recalculateConfig()
  },

  /** A coach that has forgotten its variables answers them empty; then it is identified by its own messages again. */
  readIdentityVariable(this: SocketCanSvc, data: CanData): void {
    const { configLoaderSvc, platform } = this.services
    const [, bank, value] = data
    if (bank !== 1) return
    if (value !== 255) {
      this.emptyAnswers = 0
      configLoaderSvc.processCustomCoachId(data)
    } else if (this.emptyAnswers < 26) {
      this.emptyAnswers++
    } else {
      this.emptyAnswers = 0
      platform.storage.remove('hasCustomID')
    }
  },
}
