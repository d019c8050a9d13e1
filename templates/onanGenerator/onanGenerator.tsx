/*
 * Shows the Onan generator: its gauges, start keys, battery and AC output, or one of two subpages
 * in their place. `powerCtrl.onanPage` chooses between them, and the subpages set it back to
 * 'power' to return here. Facts about the engine come from `powerSvc.onan`, while the electrical
 * output comes from `powerSvc.power.acPower`, so one can be there without the other.
 */
import type { OnanGenerator as Onan } from '../../classes/Power/OnanGenerator'
import { numberOf } from '../../classes/Power/PowerBasics'
import { BoxHead } from '../parts/boxHead'
import { LevelBar } from '../parts/levelBar'
import { Readings } from '../parts/readings'
import { Ags, hasAutomaticStart } from '../power/ags'
import { Generator } from '../power/generator'
import { useServices } from '../useServices'
import { Maintenance } from './maintenance'
import { Technician } from './technician'

export function OnanGenerator() {
  const services = useServices()
  const { powerCtrl, powerSvc } = services
  const { onan } = powerSvc
  // Comes before the choice of a page, so without an Onan generator neither subpage is drawn
  // either, and `Technician` can count on getting one.
  if (!onan) return null
  if (powerCtrl.onanPage === 'maintenance') return <Maintenance />
  if (powerCtrl.onanPage === 'technician') return <Technician onan={onan} />
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon="img/vardane/generator.svg" title="Onan RV Power" />
        <div class="keyRow">
          <Meter degrees={onan.rpmNeedlePosition} name="RPM x 100" />
          <Meter degrees={onan.tempNeedlePosition} name="INV. TEMP" />
        </div>
      </section>
      <section class="contentBox">
        <Generator />
        {hasAutomaticStart(services) && <Ags />}
        <Battery volts={onan.batteryVoltage} />
      </section>
      <section class="contentBox">
        <BoxHead icon="img/vardane/acPower.svg" title="AC Power" />
        <Output onan={onan} />
      </section>
    </div>
  )
}

/**
 * The angle is applied as it comes. Fitting a reading to the dial, and keeping it within the dial,
 * is up to whoever supplies `degrees`.
 */
function Meter({ degrees, name }: { degrees: number; name: string }) {
  return (
    <div class="meter">
      <div>
        <i style={{ rotate: `${degrees}deg` }} />
      </div>
      {name}
    </div>
  )
}

/** While the inverter feeds the coach, the generator gives nothing. */
function Output({ onan }: { onan: Onan }) {
  // The fallback to an empty object leaves both names undefined when there is no `acPower`, which
  // then counts as no output.
  const { active, onan: output } = useServices().powerSvc.power.acPower ?? {}
  // Values are hidden while the inverter is active even if `output` still holds some. Dashes
  // replace the numbers but the units stay, as in "--- V", and the load reads 0%. The test for
  // `output` also guards the reads of its fields below.
  const rests = active === 'inverter' || !output
  return (
    <Readings
      of={[
        ['Voltage:', `${rests ? '---' : output.volts} V`],
        ['Frequency:', `${rests ? '--' : output.frequency} Hz`],
        ['Current:', `${rests ? '--' : output.current} A`],
        ['Load:', `${rests ? 0 : output.genLoad}%`],
        ['RPM:', rests ? '----' : onan.rpmSpeed],
        ['Oil Temp:', rests ? '---' : onan.oilTempText],
        ['Inv. Temp:', rests ? '---' : onan.inverterTempText],
      ]}
    />
  )
}

/** That which starts it. */
function Battery({ volts }: { volts: Onan['batteryVoltage'] }) {
  // The number is used only for comparing; the text under the bar shows `volts` as it was given.
  const charge = numberOf(volts)
  // The bar knows three levels and doesn't follow the voltage in between: 12.1 V fills it in
  // green, 11.7 V gives half in caution, and 11.5 V empties it in warning. Both limits belong to
  // the higher level, so exactly 11.6 gives 50. NaN would fail both comparisons and end up empty.
  const [percent, color] = charge >= 11.9 ? [100, 'good'] : charge >= 11.6 ? [50, 'caution'] : [0, 'warning']
  return (
    <div class="tank">
      Battery
      <LevelBar percent={percent} color={color} />
      {volts}&nbsp;V&nbsp;DC
    </div>
  )
}
