import { Sondrel } from '../../../classes/Tanks/Sondrel'
import type { Tank } from '../../../classes/Tanks/Tank'
import { isExact } from '../../../classes/Tanks/TankEntry'
import type { TankSvc } from './tankSvc'

/** What stands beside the bar of a tank. */
interface LevelText {
  text: string
  /** The class of its look, where that has something to say. */
  look?: 'warning' | 'fault' | 'doubtful'
}

/** Keeps the place of a text. */
const BLANK = '\u00a0'

/** What the home screen says of the level of a tank. */
export const tankTexts = {
  levelText(this: TankSvc, tank: Tank): LevelText {
    const { fresh, lpg } = this.tanks
    if (!tank.isKnown) return { text: '--' }
    if (this.direction === 'horizontal') return { text: rangeOf(this, tank, tank.key.includes('lpg')) }
    const isGas = /lpg|lng/.test(tank.key)
    if (isGas && lpg?.hideText) {
      const text = this.processTankLevel(tank)
      return { text, look: /^low/i.test(text) ? 'fault' : 'warning' }
    }
    const look = isDoubtful(this, tank) ? 'doubtful' : undefined
    if (!isGas && fresh?.showInThirds) return { text: thirdsOf(tank), look }
    if (!isGas && fresh?.showInPercent) return { text: percentOf(tank), look }
    return { text: rangeOf(this, tank, isGas), look }
  },

  /** The ends of a gas tank, in words of its own. */
  processTankLevel(this: TankSvc, { fullText, hideFullText, hideLowText, lowText, value }: Tank): string {
    if (value >= 90) return hideFullText ? BLANK : fullText
    return value > 25 || hideLowText ? BLANK : lowText
  },
}

const percentOf = ({ displayValue, value }: Tank) => `${value >= 1 ? displayValue : 0}%`

const thirdsOf = ({ value }: Tank) => `${value < 1 ? 0 : value < 34 ? 1 : value < 68 ? 2 : 3}/3`

/** In words near its ends, if it is gas or its sensor is exact enough. */
function rangeOf({ tankSensor }: TankSvc, tank: Tank, isGas: boolean): string {
  const [low, full] = isGas ? [25, 74] : [10, 90]
  const { discLevel = 79, displayValue, fullLevel = full, lowLevel = low, type, value } = tank
  if (!isGas && !isExact(type) && !isExact(tankSensor)) return percentOf(tank)
  if (isGas && value >= discLevel) return 'Disc.'
  if (value > fullLevel) return 'Full'
  if (value < lowLevel) return isGas ? 'Low' : 'Empty'
  return `${displayValue}%`
}

/** The sensor of the tank, or each of its two, measures nothing that is valid. */
function isDoubtful({ tanks }: TankSvc, tank: Tank): boolean {
  if (!(tank instanceof Sondrel)) return false
  const sensors = tank.sensors.map(name => tanks[name]).filter(sensor => sensor instanceof Sondrel)
  return (sensors.length > 0 ? sensors : [tank]).every(({ tankUnderline }) => tankUnderline)
}
