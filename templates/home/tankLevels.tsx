import { gestures } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { Services } from '../../app/services'
import { Sondrel } from '../../classes/Tanks/Sondrel'
import { TankEntry } from '../../classes/Tanks/TankEntry'
import { LevelBar } from '../parts/levelBar'
import { useServices } from '../useServices'

const tanksOf = ({ tankSvc }: Services) => Object.values(tankSvc.tanks).filter(tank => tankSvc.isThere(tank))

/** A line for each tank: its name, a lying bar and the level. */
export function LyingTanks() {
  const services = useServices()
  return tanksOf(services).map(tank => (
    <div key={tank.key} class="tank">
      <span>{markup(tank.title)}</span>
      <LevelBar percent={tank.displayValue} color={tank.color} ownColor={tank.ownColor} />
      <span>{services.tankSvc.levelText(tank).text}</span>
    </div>
  ))
}

/** Upright bars beside each other, each between the name of its tank and the level. */
export function UprightTanks() {
  const services = useServices()
  const tanks = tanksOf(services).filter(({ homeDisplay }) => homeDisplay)
  return (
    <div class="uprightTanks">
      {tanks.map(tank => {
        const { text, look } = services.tankSvc.levelText(tank)
        return (
          <div key={tank.key} {...wayToDiagnostics(services, tank)}>
            <span>{markup(tank.title)}</span>
            <LevelBar isUpright percent={tank.displayValue} color={tank.color} ownColor={tank.ownColor}>
              {tank instanceof TankEntry && tank.isKnown && <Marks tank={tank} />}
            </LevelBar>
            <span class={look}>{text}</span>
          </div>
        )
      })}
    </div>
  )
}

/** In ms: how long a finger rests on an ultrasonic sensor to see all that it measures. */
const DIAGNOSTICS_TIME = 3000

function wayToDiagnostics({ RootState, tankSvc }: Services, tank: TankEntry | Sondrel) {
  const { fresh } = tankSvc.tanks
  if (!(tank instanceof Sondrel && fresh instanceof Sondrel && fresh.showDiagnostics)) return {}
  const open = () => RootState.changeScreen('sondrelDiagnostics', 'footer')
  return gestures({ hold: open, holdInterval: DIAGNOSTICS_TIME })
}

/** The line of each band that a fuel gauge has reached, in percent from the top. */
const fuelLines = [
  ['gasLevelOne', 80],
  ['gasLevelTwo', 65],
  ['gasLevelThree', 50],
  ['gasLevelFour', 35],
  ['gasLevelFive', 20],
  ['gasLevelSix', 5],
] as const
const quarters = [75, 50, 25]

/** What is drawn over the bar. */
function Marks({ tank }: { tank: TankEntry }) {
  const { displayFull, displayFullColor, displayFullThreshold, displayLow, hasFuelLines, hasMarks, value } = tank
  const reached = fuelLines.filter(([band]) => hasFuelLines && value > tank[band] && value <= 100)
  const lines = [...(hasMarks ? quarters : []), ...reached.map(([, place]) => place)]
  return (
    <>
      {lines.map(place => (
        <hr key={place} style={{ top: `${place}%` }} />
      ))}
      {displayLow && value <= 10 && <b class="warning">LOW</b>}
      {displayFull && value >= displayFullThreshold && <b style={{ color: displayFullColor }}>FULL</b>}
    </>
  )
}
