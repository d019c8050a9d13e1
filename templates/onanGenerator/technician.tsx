/*
 * Shows the technician's view of the generator: start and stop keys, hours, faults, and one of
 * three tables of readings. The `Choice` writes `powerCtrl.techShow`, and `States` reads it to
 * pick the table. Most readings come from the `onan` prop, while the running state, the run time
 * and the AC output come from `powerSvc.power.acPower`, which may be absent.
 */
import { touch } from '../../app/core/gestures'
import type { OnanGenerator } from '../../classes/Power/OnanGenerator'
import { BoxHead } from '../parts/boxHead'
import { Choice } from '../parts/choice'
import { Readings } from '../parts/readings'
import { GeneratorHours, GeneratorKey } from '../power/generator'
import { useServices } from '../useServices'

/**
 * The parent passes the generator only after finding it, so nothing below has to test for it.
 */
interface OfGenerator {
  onan: OnanGenerator
}

/** All that an Onan generator tells of itself. It starts without a question. */
export function Technician({ onan }: OfGenerator) {
  const { powerCtrl, powerSvc } = useServices()
  // Without AC data the tag stays, but empty. Its moving look depends on the exact texts
  // 'Starting' and 'Priming', so a change of wording where `genText` is made would quietly stop
  // it.
  const { genText = '' } = powerSvc.power.acPower ?? {}
  const back = () => {
    powerCtrl.onanPage = 'power'
  }
  // Prior faults are counted from one: the entry at index 0 of `prevFaultList` is called "Prior
  // Fault 1". The current fault always has the line above them.
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon="img/vardane/generator.svg" title="RV Tech Page">
          <span
            class={['Starting', 'Priming'].includes(genText) ? 'tag underWay' : 'tag'}
            style={{ backgroundColor: onan.generatorTextColor }}
          >
            {genText}
          </span>
        </BoxHead>
        <div class="keyRow">
          <GeneratorKey refName="genStart" name="START" />
          <GeneratorKey refName="genStop" name="STOP" />
        </div>
        <GeneratorHours />
        <Readings
          of={[
            ['Current Fault', textOf(onan.currentFault)],
            ...onan.prevFaultList.map((fault, i): [string, string] => [`Prior Fault ${i + 1}`, textOf(fault)]),
          ]}
        />
      </section>
      <section class="contentBox">
        <Choice
          options={[
            ['engine', 'ENGINE'],
            ['acPower', 'AC POWER'],
            ['dcPower', 'DC POWER'],
          ]}
          current={powerCtrl.techShow}
          choose={view => {
            // Kept in the controller and not in the component, so the chosen table is still chosen
            // after the page has been left and opened again.
            powerCtrl.techShow = view
          }}
        />
        <States onan={onan} />
        <button class="bttn" {...touch(back)}>
          Back to Power
        </button>
      </section>
    </div>
  )
}

/**
 * Typed by an entry of `prevFaultList`, and used for `currentFault` as well, so both need a code
 * and a name. Code 12 with the name 'Overheat' gives "12 - Overheat".
 */
const textOf = ({ code, name }: OnanGenerator['prevFaultList'][number]) => `${code} - ${name}`

function States({ onan }: OfGenerator) {
  const { powerCtrl, powerSvc } = useServices()
  // `onan` is renamed because the prop of that name is something else: the prop describes the
  // engine, `output` what it delivers.
  const { ags, onan: output } = powerSvc.power.acPower ?? {}
  // There is no default: any other value of `techShow` draws no table, so a new option in the
  // `Choice` above needs a case here.
  switch (powerCtrl.techShow) {
    // The run time belongs to `ags` and is undefined without it. The lift pump is listed only when
    // `gasType` is exactly 'Gas'; otherwise that entry is `false`, which `Readings` has to skip.
    case 'engine':
      return (
        <Readings
          of={[
            ['RPM', onan.rpmSpeed],
            ['Hours', ags?.genRunTimeHours],
            ['Fuel Type', onan.gasType],
            ['Oil Temp', onan.oilTempText],
            ['Inverter Temp', onan.inverterTempText],
            ['Manifold Temp', onan.manifoldTempText],
            ['Manifold Press', `${onan.manifoldPressure} kPa`],
            ['Fuel Pump', onan.fuelPumpStatus],
            onan.gasType === 'Gas' && ['Lift Pump', onan.liftPumpStatus],
            ['Starter', onan.starterStatus],
          ]}
        />
      )
    case 'acPower':
      return (
        <Readings
          of={[
            ['Voltage', `${output?.volts} V`],
            ['Current', `${output?.current} A`],
            ['Load', `${output?.genLoad} %`],
            ['Frequency', `${output?.frequency} Hz`],
          ]}
        />
      )
    // Both voltages are read from the generator itself, so this table doesn't depend on `acPower`.
    case 'dcPower':
      return (
        <Readings
          of={[
            ['Batt Volts', `${onan.batteryVoltage} V`],
            ['DC Rail Vol', `${onan.railVoltage} V`],
          ]}
        />
      )
  }
}
