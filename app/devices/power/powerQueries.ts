import type { Condition } from '../../../common/circuit'
import { isRecord } from '../../../common/records'
import { chosen } from '../../state/conditions'
import type { PowerSvc } from './powerSvc'

/** Something that rests under the conditions of a configuration, such as the engine's block heater. */
export interface Disabled {
  /** Decides alone, if it is a choice between values. */
  disable?: Condition | { conditional: string }
  /** What to ask, with the answer that disables or the value that counts while it is so. */
  conditions?: Record<string, unknown>
  disableConditions?: Record<string, unknown>
  /** What holds unless a condition says otherwise. If it is true, one value is enough to disable; else it takes all. */
  defaultDisable?: boolean
}

const questions: Record<string, (powerSvc: PowerSvc) => boolean> = {
  ac: powerSvc => powerSvc.acCheck(),
  acOpMode: ({ services }) =>
    Object.values(services.hvacSvc.climateZones).some(({ coolable, statuses }) => coolable && statuses.coolStatus),
  shore: ({ power }) => power.acPower?.active === 'shore',
  generator: ({ power }) => power.acPower?.genText === 'Running',
}

/** The conditions whose values count while a question has this answer. */
const answers: Record<string, [question: string, answer: boolean]> = {
  acOn: ['ac', true],
  acOff: ['ac', false],
  acOpModeOn: ['acOpMode', true],
  acOpModeOff: ['acOpMode', false],
  shoreOn: ['shore', true],
  shoreConnected: ['shore', true],
  shoreOff: ['shore', false],
  shoreDisconnected: ['shore', false],
  generatorOn: ['generator', true],
  generatorRunning: ['generator', true],
  generatorOff: ['generator', false],
  generatorNotRunning: ['generator', false],
}

/** Older coaches whose block heater rests without shore power or generator. */
const dieselModels = ['zimo', 'pellado', 'pellado xte', 'tessarin']

/** What the climate, the heaters and the tanks ask of the coach's power. */
export const powerQueries = {
  /** Whether an air conditioner runs, or would if it were not shed. */
  acCheck(this: PowerSvc): boolean {
    const { RootState, hvacSvc } = this.services
    if (hvacSvc.blockHeaterInfo.skipACCheck) return false
    return Object.keys(hvacSvc.climateZones).some(room => {
      const unit = RootState.circuits[`${room}AC`] ?? RootState.circuits[`${room}AC2`]
      return unit?.state === true || unit?.shed === true
    })
  },

  /** Whether the coach is on shore power or its generator, as far as is known. */
  powerStatus(this: PowerSvc): boolean {
    const { active, genText } = this.power.acPower ?? {}
    return (!active && !genText) || questions.shore(this) || questions.generator(this)
  },

  blockHeaterState(this: PowerSvc): boolean {
    const { blockHeaterStatus } = this.services.RootState.circuits
    return blockHeaterStatus?.state === true && blockHeaterStatus.shed !== true
  },

  blockHeaterShed(this: PowerSvc): boolean {
    const { blockHeaterStatus } = this.services.RootState.circuits
    return blockHeaterStatus?.shed === true && blockHeaterStatus.state !== true
  },

  brekDiesel(this: PowerSvc): boolean {
    const { coach, customCoach } = this.services.RootState
    const version = Number.parseInt(String(coach.ver).replace('V', ''), 10)
    return dieselModels.includes(coach.make?.toLowerCase() ?? '') && version < 6 && customCoach !== 'CSTM: 61457'
  },

  /** Whether something rests now. */
  disableStatus(this: PowerSvc, { disable, defaultDisable = false, ...given }: Disabled): boolean {
    const { services } = this
    const choose = (choice: object) => chosen(services, 'disable', choice)
    if (isRecord(disable) && disable.conditional) return Boolean(choose(disable))
    const conditions = given.conditions ?? given.disableConditions
    if (!conditions) return false

    const values = conditions.conditional ? [choose(conditions)] : []
    for (const [name, value] of Object.entries(conditions)) {
      const [question, answer] = answers[name] ?? []
      if (isRecord(value)) values.push(choose(value))
      else if (question) values.push(...(questions[question](this) === answer ? [value] : []))
      else if ((questions[name]?.(this) ?? services.RootState.circuits[name]?.state) === value) return true
    }
    if (values.length === 0) return defaultDisable
    return defaultDisable ? values.some(Boolean) : values.every(Boolean)
  },

  /** Whether the hydronic heater has two electric elements, which can be switched one by one. */
  electricHighLow(this: PowerSvc): boolean {
    const { electricStatusLow, electricStatusHigh } = this.services.RootState.circuits
    return Boolean(electricStatusLow && electricStatusHigh && !electricStatusHigh.hide)
  },

  /** Which of its electric elements heats, or would if it were not shed: "Low", "High-Shed", "Off" ... */
  electricHighLowStateShed(this: PowerSvc): string {
    const { electricStatusLow: low, electricStatusHigh: high } = this.services.RootState.circuits
    const isLowShed = low?.shed === true && !this.emsOverride
    if (!high || high.hide) return isLowShed ? 'Shed' : ''
    if (high.shed === true) return high.state !== true && !this.emsOverride ? 'High-Shed' : ''
    if (high.state === true) return 'High'
    if (low?.state === true) return high.state === false ? 'Low' : ''
    if (low?.shed !== true) return 'Off'
    return isLowShed ? 'Low-Shed' : ''
  },
}
