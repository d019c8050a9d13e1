/*
 * Draws a card for each tank of class `Sondrel` that has `onTankDiagnostics` set, with its level,
 * its signal strength and, once opened, a table of readings. The cards only read from the sensor
 * objects. Whether a card is open is kept in `sondrelCtrl` under the sensor's key, so a touch on
 * the head goes to the controller and the card reads the result back when it renders.
 */
import { touch } from '../../app/core/gestures'
import { Sondrel } from '../../classes/Tanks/Sondrel'
import { BoxHead } from '../parts/boxHead'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { Icon } from '../parts/icon'
import { LevelBar } from '../parts/levelBar'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'

/** What the ultrasonic sensors of the tanks measure. */
export function SondrelDiagnostics() {
  const { tankSvc } = useServices()
  // The `instanceof` test is what makes the cast to `Sondrel[]` further down hold; without it a
  // tank of another class would reach a card that reads fields it need not have.
  const sensors = Object.values(tankSvc.tanks).filter(tank => tank instanceof Sondrel && tank.onTankDiagnostics)
  return (
    <div class="contentArea">
      <section class="contentBox lead">
        <BoxHead icon="img/vardane/tankHeater.svg" title="Sondrel Diagnostics" />
      </section>
      {(sensors as Sondrel[]).map(sensor => (
        <Card key={sensor.key} sensor={sensor} />
      ))}
    </div>
  )
}

/** A depth that cannot be is none. */
const depth = (centimetres: number) => `${centimetres < 1000 ? centimetres : 0} cm`

/**
 * The bar is drawn from `displayValue` and the text beside it from `tankBarPercent`: 45 reads
 * `45%`, while a missing value reads `--`. The two depths pass through `depth`, so 999 reads `999
 * cm` and 1000 reads `0 cm`.
 */
function Card({ sensor }: { sensor: Sondrel }) {
  const { sondrelCtrl } = useServices()
  const { color, displayValue, key, ownColor, tankBarPercent } = sensor
  const title = sensor.title.toUpperCase()
  // A key without an entry gives `undefined`; the strict comparison turns that into a closed card
  // and gives `aria-expanded` a real boolean.
  const isOpen = sondrelCtrl.sondrelDiagDisplayDict[key] === true
  return (
    <section class="contentBox">
      <BoxHead title={title} {...touch(() => sondrelCtrl.toggleDiagDisplay(key))}>
        <button class="jumpToPage" aria-label={title} aria-expanded={isOpen}>
          {tankBarPercent ? `${tankBarPercent}%` : '--'} <Icon path={`img/frame/${isOpen ? 'up' : 'down'}.svg`} />
        </button>
      </BoxHead>
      <LevelBar percent={displayValue} color={color} ownColor={ownColor} />
      <div class="tank">
        <span>Signal Strength</span>
        <LevelBar percent={sensor.sigStrProgressBar} color={sensor.sigStrColor} />
        <span>{sensor.sigStrEnabled ? sensor.lastSigStr : 'N/A'}</span>
      </div>
      {isOpen && (
        <Readings
          of={[
            ['LVL:', depth(sensor.currDepth)],
            ['MAX DPTH:', depth(sensor.maxDepth)],
            ['Status:', sensor.validStatus],
            ['SR:', `${sensor.sRThreshold} mV`],
            ['LR:', `${sensor.lRThreshold} mV`],
            ['Mode:', sensor.measurementMode],
            ['AT THLD:', sensor.autoThldMode],
            ['ERR SMPL:', sensor.invSampleCount],
            ['SigStrMeasures:', sensor.numSigStrMeasures || '--'],
            ['MinAvSigStr:', sensor.minAvgSigStr],
            ['AvgSigStr:', sensor.avgSigStr],
            ['VarLastSigStr:', sensor.movingVarLastSigStr],
          ]}
        />
      )}
    </section>
  )
}

export function SondrelHelp() {
  return (
    <HelpOverlay title="Sondrel Diagnostics">
      <HelpTopic title="Diagnostics Overview">This page displays advanced information about your tanks.</HelpTopic>
    </HelpOverlay>
  )
}
