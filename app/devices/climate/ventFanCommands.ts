import { actionOf, hasCommands } from '../../../common/circuit'
import { Utilities } from '../../../common/Utilities'
import { upperFirst } from '../../core/filters'
import { type CircuitEvent, type StepCommands, stepCommands } from '../../core/gestures'
import type { FanDirection, FanMode, LidWay, VentFan } from './VentFan'
import type { VentFanSvc } from './ventFanSvc'

/** Of the timer, in minutes. */
const [STEP, LONGEST] = [5, 60]

/** How the command lists of a speed are called, the first that it has counting. */
const speedActions: Record<CircuitEvent, string[]> = {
  press: ['Press'],
  pressRelease: ['Release'],
  hold: ['HoldPress'],
  holdRelease: ['HoldRelease', 'Release'],
}

type FanSpeed = 'low' | 'mid' | 'high'

const speedAction = (fan: VentFan, speed: FanSpeed, event: CircuitEvent) =>
  speedActions[event].map(action => speed + action).find(action => actionOf(fan, action))

export const ventFanCommands = {
  toggleFan(this: VentFanSvc, refName: string): void {
    const fan = this.fans[refName]
    if (fan?.state) this.turnFanOff(fan)
    else if (fan) this.turnFanOn(fan)
  },

  turnFanOn(this: VentFanSvc, fan: VentFan): void {
    switchPower(this, fan, true)
    if (fan.powerControls?.onUp) moveLidAlong(this, fan, 'Up')
  },

  turnFanOff(this: VentFanSvc, fan: VentFan): void {
    stop(this, fan)
    if (fan.powerControls?.offDown) moveLidAlong(this, fan, 'Down')
  },

  /** Moves a lid as its key is touched. Once the finger leaves, the lid stays there, and the fan starts or stops. */
  driveLid(this: VentFanSvc, fan: VentFan, way: LidWay, event: CircuitEvent): void {
    const { dgnSvc } = this.services
    // After a tap some lids open or close by themselves. What was cut short was none.
    const endsHold = dgnSvc.begun.isCut && hasCommands(actionOf(fan, `fan${way}HoldRelease`))
    dgnSvc.configCan(fan, `fan${way}${endsHold ? 'HoldRelease' : upperFirst(event)}`)
    if (!event.endsWith('Release') || dgnSvc.begun.isCut) return
    showLid(this, fan, way)
    if (way === 'Up' && fan.powerControls?.upOn) switchPower(this, fan, true)
    if (way === 'Down' && fan.powerControls?.downOff) stop(this, fan)
  },

  /** In the rain only a finger that holds the key of a lid opens it; one that taps it learns that. */
  openInRain(this: VentFanSvc, fan: VentFan, event: CircuitEvent): void {
    if (event === 'hold' && fan.rainActive) this.services.dgnSvc.configCan(fan, 'fanUpOVerride')
    if (event === 'pressRelease') this.rainSensorAlert(fan)
  },

  /** What the key of a lid sends: in the rain only a finger that holds it opens the lid. */
  lidCommands(this: VentFanSvc, fan: VentFan, way: LidWay): StepCommands {
    if (way === 'Up' && fan.rainActive) return { hold: actionOf(fan, 'fanUpOVerride') }
    return stepCommands(step => actionOf(fan, `fan${way}${upperFirst(step)}`))
  },

  /** Sends what the key of a speed is configured with. */
  driveSpeed(this: VentFanSvc, fan: VentFan, speed: FanSpeed, event: CircuitEvent): void {
    const action = speedAction(fan, speed, event)
    if (action) this.services.dgnSvc.configCan(fan, action)
  },

  speedCommands(this: VentFanSvc, fan: VentFan, speed: FanSpeed): StepCommands {
    return stepCommands(step => actionOf(fan, speedAction(fan, speed, step) ?? ''))
  },

  fanSpeedUp(this: VentFanSvc, fan: VentFan): void {
    const fastest = Math.max(...(fan.variableSpeeds ?? []))
    if (fan.fanSpeed !== fastest) this.services.dgnSvc.configCan(fan, 'fanSpeedUp')
  },

  fanSpeedDown(this: VentFanSvc, fan: VentFan): void {
    const slowest = Math.min(...(fan.variableSpeeds ?? []))
    if (fan.fanSpeed !== slowest) this.services.dgnSvc.configCan(fan, 'fanSpeedDown')
  },

  fanDirection(this: VentFanSvc, fan: VentFan, direction: FanDirection): void {
    if (this.canBlow(fan, direction)) this.services.dgnSvc.configCan(fan, directionAction(fan, direction))
    else console.warn('Fan is off can not set direction')
  },

  /** Whether a fan can be given a direction now: many can't while they are off. */
  canBlow(this: VentFanSvc, fan: VentFan, direction: FanDirection): boolean {
    return hasCommands(actionOf(fan, directionAction(fan, direction)))
  },

  fanMode(this: VentFanSvc, { fanModes }: VentFan, mode: FanMode): void {
    if (!fanModes) {
      console.error('Vent fan mode unknown')
      return
    }
    this.services.choices.choose(fanModes, { currentMode: mode })
    this.services.dgnSvc.canHandler(fanModes[mode].message)
  },

  /** Lets the fan run for longer; one that stands still starts and gets its lid opened. */
  addFanTime(this: VentFanSvc, fan: VentFan): void {
    runFor(this, fan, Math.min(LONGEST, STEP * (Math.floor(minutesOf(fan) / STEP) + 1)))
  },

  /** Lets the fan run for a shorter time, which starts and opens nothing. Without any left it stops and closes its lid. */
  subtractFanTime(this: VentFanSvc, fan: VentFan): void {
    // A finger that stays on the key must not go on closing the lid.
    if (minutesOf(fan) === 0 && !fan.state) return
    const minutes = Math.max(0, STEP * (Math.ceil(minutesOf(fan) / STEP) - 1))
    if (minutes > 0) setTimer(this, fan, minutes)
    else runFor(this, fan, minutes)
  },

  rainSensorAlert(this: VentFanSvc, { rainActive }: VentFan): void {
    if (rainActive) this.services.platform.dialogs.alert('Rain detected! Hold lid up to override.')
  },
}

const directionAction = ({ changeDirectionWhileOff, state }: VentFan, direction: FanDirection) =>
  state || changeDirectionWhileOff ? `fan${direction}` : `fanWhileOff${direction}`

const minutesOf = ({ timer }: VentFan) => Number(timer) || 0

/** Many fans have one command for on and off, so that it goes out once: the state is taken for granted until it is reported. */
function switchPower({ services }: VentFanSvc, fan: VentFan, on: boolean): void {
  if (Boolean(fan.state) === on) return
  const action = ['power', on ? 'on' : 'off'].find(action => actionOf(fan, action))
  if (!action) {
    console.error(`There is a fan power issue turning ${on ? 'on' : 'off'}`, fan.refName)
    return
  }
  services.dgnSvc.configCan(fan, action)
  services.choices.choose(fan, { state: on })
}

function stop(ventFanSvc: VentFanSvc, fan: VentFan): void {
  switchPower(ventFanSvc, fan, false)
  if (minutesOf(fan) > 0) setTimer(ventFanSvc, fan, 0)
}

function runFor(ventFanSvc: VentFanSvc, fan: VentFan, minutes: number): void {
  moveLid(ventFanSvc, fan, minutes > 0 ? 'Up' : 'Down')
  switchPower(ventFanSvc, fan, minutes > 0)
  setTimer(ventFanSvc, fan, minutes)
}

/** Moves a lid with its fan, unless nothing tells where it is. */
function moveLidAlong(ventFanSvc: VentFanSvc, fan: VentFan, way: LidWay): void {
  const { circuits } = ventFanSvc.services.RootState
  if (circuits[`${fan.refName}${way}`]?.state === false) moveLid(ventFanSvc, fan, way)
}

/** Does what a tap on the lid's key does, unless the lid is there. */
function moveLid(ventFanSvc: VentFanSvc, fan: VentFan, way: LidWay): void {
  const { RootState, dgnSvc } = ventFanSvc.services
  if (RootState.circuits[`${fan.refName}${way}`]?.state || (way === 'Up' && fan.rainActive)) return
  dgnSvc.configCan(fan, `fan${way}Press`)
  dgnSvc.configCan(fan, `fan${way}PressRelease`, 'end')
  showLid(ventFanSvc, fan, way)
}

function showLid({ services }: VentFanSvc, { refName }: VentFan, way: LidWay): void {
  const { [`${refName}Up`]: open, [`${refName}Down`]: closed } = services.RootState.circuits
  if (open) services.choices.choose(open, { state: way === 'Up' })
  if (closed) services.choices.choose(closed, { state: way === 'Down' })
}

function setTimer({ services }: VentFanSvc, fan: VentFan, minutes: number): void {
  services.choices.choose(fan, { timer: minutes })
  const variable = services.RootState.circuits[`${fan.refName}Timer`]
  const commands = [variable?.canMessage ?? []].flat()
  services.dgnSvc.canHandler(commands.map(text => text.replace('{{value}}', Utilities.convertToHex(minutes))))
}
