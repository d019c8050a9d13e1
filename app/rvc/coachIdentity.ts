import type { CanData, CanRxFrame } from '../../common/can'
import { identityVariables } from '../config/identity'
import type { Services } from '../services'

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

/** Asks who the coach is once it has had time to speak, and shows an error while nobody knows. */
export function startIdentification(services: Services): void {
  const { SocketSvc, configLoaderSvc, timers } = services
  configLoaderSvc.askCoachLater()
  configLoaderSvc.validCoachID = timers.every(25_000, () => {
    const unknown = Boolean(configLoaderSvc.coachIdError)
    SocketSvc.setShowCoachIdError(unknown)
    configLoaderSvc.showMFPButton = unknown
    if (unknown) configLoaderSvc.noCoachIdYet++
  })
}

/** The coach is the one of last time, until it says something else. */
export function replayCoachId({ configLoaderSvc, platform }: Services): void {
  const stored = platform.storage.get('floorplanID')
  if (stored) configLoaderSvc.setFloorPlan(stored.split(',').map(byte => Number.parseInt(byte, 10)))
}

/** The coach says who it is by itself (FACF), or in configuration variables of bank 1 (5FCE). */
export function readCoachId(services: Services, frame: CanRxFrame): void {
  const { configLoaderSvc, platform } = services
  const { DGN, data } = frame
  if (DGN === '5FCE' && data[1] === 1) {
    readIdentityVariable(services, frame)
    return
  }
  // What the coach was told goes before what it says by itself.
  if (configLoaderSvc.hasCustomID) return
  if (data[0] === 0x49 && data[1] === 0xcc) {
    readCustomCoach(services, data)
  } else if (DGN === 'FACF') {
    platform.storage.set('floorplanID', data.join())
    configLoaderSvc.setFloorPlan(data)
  }
}

function readCustomCoach({ RootState, configLoaderSvc }: Services, data: CanData): void {
  const floorPlan = `${data[2]} ${data[3]}`
  const name = customCoaches[floorPlan]
  console.log(`Custom Coach: ${RootState.customCoach} ${name}`)
  if (name === undefined || RootState.customCoach === `CSTM: ${name}`) return
  RootState.customCoach = `CSTM: ${name}`
  RootState.customFP = floorPlan
  configLoaderSvc.recalculateConfig()
}

/** A coach that has forgotten its variables answers them empty; then it is identified by its own messages again. */
function readIdentityVariable({ configLoaderSvc, socketCanSvc }: Services, frame: CanRxFrame): void {
  const { SA, data } = frame
  const [variable, , value] = data
  if (identityVariables.includes(variable)) {
    configLoaderSvc.identityAnswers.set(`${SA} ${variable}`, [variable, value])
  }
  // As long as the coach is being told which one it is, what it says may be half of that.
  if (configLoaderSvc.isTelling()) return
  if (value !== 255) {
    socketCanSvc.emptyAnswers = 0
    configLoaderSvc.processCustomCoachId(data)
  } else if (socketCanSvc.emptyAnswers < 26) {
    socketCanSvc.emptyAnswers++
    // What it has said of this one before is no part of what it says next, unless another controller still says so.
    const answers = [...configLoaderSvc.identityAnswers.values()]
    if (!answers.some(([told, value]) => told === variable && value !== 255)) {
      configLoaderSvc.identityParts.delete(variable)
    }
  } else {
    socketCanSvc.emptyAnswers = 0
    if (configLoaderSvc.hasCustomID) configLoaderSvc.forgetIdentity()
  }
}
