import { bits } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { type JackPosition, type LevelingRecord, LevelingSystem, type StatusIndicator } from './LevelingSystem'

/** What byte 0 of a control status says: what is under way, or that nothing is. */
const [IDLE, RETRACTING, LEVELS, OPERATING] = [0, 3, 8, 72]

const WARNING = 'The Start/Stop button needs to be in accessory mode and the park brake will need to be set.'

/** A leveling system with indicators of its own. Its keys light as it works, and while a finger is on them. */
export class Leveling extends LevelingSystem {
  readonly additionalStatusBox: StatusIndicator[]
  readonly jackButtons: JackPosition[]
  /** The keys of the jacks light while they are touched: nothing reports them. */
  readonly lightsJacks: boolean = true

  constructor(record: LevelingRecord, warningText = WARNING) {
    super(record, warningText)
    this.additionalStatusBox = record.additionalStatusBox ?? []
    this.jackButtons = record.jackButtons ?? []
  }

  LEVELING_CONTROL_STATUS(data: CanData): void {
    this.readProcess(data[0])
    if ([LEVELS, RETRACTING, OPERATING].includes(data[0])) this.setAdditionalStatusState('operating', true)
    if (data[0] === IDLE) this.setAdditionalStatusState('operating', false)
    this.setAdditionalStatusState('excessiveSlope', (data[2] & 0x05) > 0)
    this.setAdditionalStatusState('lowVoltage', bits(data[7], 4, 2) === 1)
    this.setAdditionalStatusState('ignitionOn', bits(data[7], 2, 2) > 0)
    this.setAdditionalStatusState('engageParkBreak', bits(data[7], 0, 2) > 0)
  }

  protected readProcess(process: number): void {
    if (![IDLE, RETRACTING, LEVELS].includes(process)) return
    this.setUtilityButtonsState('allRetract', process === RETRACTING)
    this.setUtilityButtonsState('autoLevel', process === LEVELS)
  }

  protected setAdditionalStatusState(refName: string, state: boolean): void {
    const indicator = this.additionalStatusBox.find(indicator => indicator.refName === refName)
    if (indicator) indicator.state = state
  }
}
