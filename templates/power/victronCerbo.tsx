/*
 * Shows the devices behind a Victron Cerbo: an overview with a box for each, and a status page for
 * each battery monitor, inverter and solar charger. All of them read from powerSvc.cerbo, whose
 * keys also make up the names of the screens that the overview jumps to. The pages for a first and
 * a second device are thin wrappers that pick the device and leave the drawing to a shared
 * component, which renders nothing if the device is absent. Readings that need arithmetic pass
 * through whole, so that one without a number shows as '---'.
 */
import { capitalize } from '../../app/core/filters'
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { ScreenName } from '../../app/core/navSvc'
import type { Cerbo } from '../../app/devices/power/cerbo'
import type { CerboBms } from '../../classes/Power/CerboBms'
import type { CerboInverter } from '../../classes/Power/CerboInverter'
import type { InverterLeg } from '../../classes/Power/Inverter'
import { numberOf } from '../../classes/Power/PowerBasics'
import { BoxHead } from '../parts/boxHead'
import { pictureOf } from '../parts/circuitKey'
import { Gauges } from '../parts/gauges'
import { JumpToPage } from '../parts/jumpToPage'
import { LevelBar } from '../parts/levelBar'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { DevicePage } from './devicePage'

/**
 * The way back that the battery monitor, inverter and solar pages share.
 */
const overview: [screen: ScreenName, name: string] = ['victronCerbo', 'Victron Cerbo']

/** The devices behind a Victron Cerbo, each with the readings that the configuration chooses. */
export function VictronCerbo() {
  // The key of a device names its status screen: bms2 becomes victronCerboBms2. The cast hides
  // this from the type check, so a new key in Cerbo needs a screen of that name. Absent devices
  // and those with hide set get no box, and one without widgetInfo gets a box without readings.
  const devices: [string, Cerbo[keyof Cerbo]][] = Object.entries(useServices().powerSvc.cerbo)
  return (
    <div class="contentArea">
      {devices.map(
        ([key, device]) =>
          device &&
          !device.hide && (
            <section key={key} class="contentBox">
              <BoxHead icon={pictureOf(device.settings.image) ?? 'img/vardane/dcPower.svg'} title={markup(device.name)}>
                <JumpToPage
                  to={`victronCerbo${capitalize(key) as Capitalize<keyof Cerbo>}`}
                  label={`${device.name} Status`}
                >
                  Status
                </JumpToPage>
              </BoxHead>
              <Readings
                of={(device.settings.widgetInfo ?? []).map(([label, reading = '', unit = '']) => [
                  label,
                  `${readingOf(device, reading)} ${unit}`,
                ])}
              />
            </section>
          ),
      )}
    </div>
  )
}

/** A configuration names it: whatever is no text or number is none. */
function readingOf(device: object, name: string): string {
  const reading: unknown = device[name as keyof typeof device]
  // Testing the type instead of the truth of the value keeps a reading of 0 visible as '0'. A name
  // that leads to a method or an object gives '---'.
  return typeof reading === 'string' || typeof reading === 'number' ? String(reading) : '---'
}

/**
 * The wrapper passes the device on even if it is undefined; the check is left to Monitor.
 */
export const VictronCerboBms = () => <Monitor monitor={useServices().powerSvc.cerbo.bms} />
export const VictronCerboBms2 = () => <Monitor monitor={useServices().powerSvc.cerbo.bms2} />

function Monitor({ monitor }: { monitor: CerboBms | undefined }) {
  const { hvacSvc, powerCtrl } = useServices()
  if (!monitor) return null
  const { current, name, stateOfCharge, temperature, timeRemain, timeText, voltage } = monitor
  // The power is derived here, not read from the monitor. Its sign follows the current: positive
  // while charging, negative while discharging.
  const watts = Math.trunc(numberOf(current) * numberOf(voltage))
  // Anything between -20 and 20 W counts as idle. For example, 1.9 A at 13.2 V is 25.08 W, cut to
  // 25, so it is charging; -1.5 A at 13 V is -19.5 W, cut to -19, so it is idle.
  const mode = watts >= 20 ? 'Charging' : watts <= -20 ? 'Discharging' : 'Idle'
  return (
    <DevicePage title={`${name} Status`} back={overview}>
      <Gauges of={[['Charge', stateOfCharge, '%']]} />
      <LevelBar {...powerCtrl.levelBySOC(stateOfCharge)} />
      <Readings
        of={[
          ['Mode', mode],
          ['Volts', `${voltage} V`],
          ['Curr', `${whole(Math.ceil, current)} A`],
          ['Power', `${whole(Math.trunc, watts)} W`],
          [timeText, timeRemain],
          ['Temp', `${temperature} °${hvacSvc.tempUnits.charAt(0)}`],
        ]}
      />
    </DevicePage>
  )
}

/** Rounds a reading, if it is one. */
function whole(round: (value: number) => number, reading: string | number | undefined): string | number {
  // The caller picks the rounding, and it matters for negative values: for -2.5, Math.ceil and
  // Math.trunc give -2, while Math.floor gives -3.
  const value = round(numberOf(reading))
  // NaN passes through the rounding unchanged, so one test after it is enough. Adding 0 turns the
  // -0 that Math.ceil makes of -0.4 into a plain 0.
  return Number.isNaN(value) ? '---' : value + 0
}

/**
 * As with the battery monitors, a missing inverter is passed on and caught in Inverter.
 */
export const VictronCerboInverter = () => <Inverter inverter={useServices().powerSvc.cerbo.inverter} />
export const VictronCerboInverter2 = () => <Inverter inverter={useServices().powerSvc.cerbo.inverter2} />

/** What an inverter has, by what the configuration calls it. */
const kinds = {
  inverter: { hasInput: true, hasInverter: true, hasCharger: false },
  invertAlt: { hasInput: false, hasInverter: true, hasCharger: false },
  charger: { hasInput: true, hasInverter: false, hasCharger: true },
  ic: { hasInput: true, hasInverter: true, hasCharger: true },
}

/**
 * Draws what the kind of device has: hasInverter brings the inverter key and the AC output,
 * hasCharger the charger and breaker keys, hasInput the DC readings and the AC input. The switches
 * of the configuration can take away keys but no readings, apart from the second input line.
 */
function Inverter({ inverter }: { inverter: CerboInverter | undefined }) {
  const { acPower } = useServices().powerSvc.power
  if (!inverter) return null
  // The DC power is worked out from dcCurrent and dcVoltage. If either is undefined, the product
  // is NaN and shows as '---', although a missing current on its own is shown as 0.0.
  const { currentLimit, dcCurrent, dcVoltage, instance, leg1, leg2, name, refName, settings } = inverter
  // Dropping the 2 lets both devices share one entry: inverter2 is looked up as inverter, ic2 as
  // ic. What remains has to be a key of kinds, since taking fields from undefined would throw.
  const { hasInput, hasInverter, hasCharger } = kinds[refName.replace('2', '') as keyof typeof kinds]
  // The first one follows what the configuration says of the coach's inverter.
  const hidden = instance === 1 ? acPower?.inverter : undefined
  // For any instance but 1, hidden is undefined, so the optional chains below hide nothing and
  // kinds alone decides on the keys. The same goes for hideLeg2, which counts only for instance 1.
  return (
    <DevicePage icon="img/vardane/dcPower.svg" title={`${name} Status`} back={overview}>
      <div class="buttonArea">
        {hasInverter && !hidden?.hideInverterControl && (
          <StateKey
            name="Inverter"
            state={inverter._inverterStatus}
            isOn={leg1.isOn}
            press={() => inverter.updateInverter()}
          />
        )}
        {hasCharger && !hidden?.hideCharger && (
          <StateKey
            name="Charger"
            state={inverter._chargerStatus}
            isOn={leg1.isChargerOn}
            press={() => inverter.updateCharger()}
          />
        )}
        {hasCharger && !hidden?.hideShoreBreakerControl && (
          <StateKey
            name="Shore Breaker"
            state={`${currentLimit ?? '---'} A`}
            press={() => inverter.changeBreakerSize()}
          />
        )}
      </div>
      {hasInput && (
        <>
          <BoxHead title="DC" />
          <Readings
            of={[
              ['Voltage', `${dcVoltage ?? '---'} V`],
              ['Current', `${dcCurrent ?? '0.0'} A`],
              ['Power', `${whole(Math.ceil, Number(dcCurrent) * Number(dcVoltage))} W`],
            ]}
          />
        </>
      )}
      {hasInverter && <Lines title="AC Out" lines={[leg1.out, leg2.out]} />}
      {hasInput && <Lines title="AC In" lines={instance === 1 && settings.hideLeg2 ? [leg1.in] : [leg1.in, leg2.in]} />}
    </DevicePage>
  )
}

interface Key {
  name: string
  state: string
  /** Whether it switches something that is on. */
  isOn?: boolean
  press: () => void
}

/**
 * The breaker key passes no isOn, because it shows a size and not a switch; it therefore never
 * gets the active look.
 */
function StateKey({ name, state, isOn, press }: Key) {
  return (
    <button class={isOn ? 'bttn tile activeBttn' : 'bttn tile'} {...touch(press)}>
      <span>{name}</span>
      <b>{state}</b>
    </button>
  )
}

/**
 * Lines are numbered by their place in the list, so leg 1 has to come first. The watts are
 * computed from the unrounded values while the current is rounded up: 120 V and 2.3 A read as 276
 * W and 3 A.
 */
function Lines({ title, lines }: { title: string; lines: InverterLeg['in'][] }) {
  return (
    <>
      <BoxHead title={title} />
      <Readings
        of={lines.map(({ _current, _frequency, _volts }, i) => [
          `Line ${i + 1}`,
          `${whole(Math.round, numberOf(_volts) * numberOf(_current))} W · ${_volts} V · ${whole(Math.ceil, _current)} A · ${_frequency} Hz`,
        ])}
      />
    </>
  )
}

export function VictronCerboSolar() {
  // Most values appear just as the device holds them. Only the battery current is rounded,
  // downwards: 4.9 A shows as 4 A, and -0.5 A as -1 A.
  const { solar } = useServices().powerSvc.cerbo
  if (!solar) return null
  return (
    <DevicePage icon="img/vardane/solar.svg" title={`${solar.name} Status`} back={overview}>
      <Readings
        of={[
          ['Mode', solar.mode],
          ['Total Yield', `${solar.totalYield} kWh`],
          ['Panel Volt', `${solar.panelVolts} V`],
          ['Panel Curr', `${solar.panelCurrent} A`],
          ['Batt. Volt', `${solar.batteryVolts} V`],
          ['Batt. Curr', `${whole(Math.floor, solar.batteryCurrent)} A`],
          ['Power', `${solar.power} W`],
        ]}
      />
    </DevicePage>
  )
}
