/*
 * Draws the Go Power! solar pages, for one charger and for all of them together, along with the
 * panel of the home screen. useGoPower picks the charger and the battery slot on view, and a page
 * with no such charger draws nothing. The chosen slot lives in powerCtrl.selectedBatteryInstance:
 * the keys in Battery write it, and useGoPower reads it back for the whole page. ChargerPage reads
 * from the charger itself, while CumulativeGoPower takes sums, means and maxima from powerSvc.
 * Generation and Days draw the history of either, because they are handed values or a function and
 * never look up a charger themselves.
 */
import type { ComponentChildren } from 'preact'
import { GoPowerController, type History, type Slot } from '../../classes/Power/GoPowerController'
import { type Reading, rounded } from '../../classes/Power/solarReadings'
import { BoxHead } from '../parts/boxHead'
import { Choice } from '../parts/choice'
import { Gauges } from '../parts/gauges'
import { Icon } from '../parts/icon'
import { JumpToPage } from '../parts/jumpToPage'
import { LevelBar } from '../parts/levelBar'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { DevicePage } from './devicePage'
import { goPowerScreen, solarName } from './deviceRows'
import { ChargerKeys, useDcPage } from './solarCharger'

/** What the pages of Go Power! are about: one charger, and one of its batteries. */
function useGoPower(): { charger: GoPowerController | undefined; slots: Slot[]; slot: Slot } {
  const { RootState, powerCtrl, powerSvc } = useServices()
  const { currentSolarCharger, solarChargers } = powerSvc
  // The selected charger comes first, so it wins if it is a Go Power! one. Otherwise the first Go
  // Power! charger in the list is taken, and the result is undefined if there is none. A missing
  // selection is harmless here, since instanceof is false for undefined.
  const charger = [currentSolarCharger, ...solarChargers].find(charger => charger instanceof GoPowerController)
  // One battery is assumed either for controller type 10 or by the configuration flag, whichever
  // holds.
  const hasOne = charger?.controllerType === 10 || RootState.goPowerOneBattery
  // With one battery the slot is forced to 1, so a selection of 2 still stored in powerCtrl cannot
  // lead to readings of a second battery. With two, the stored selection decides.
  return { charger, slots: hasOne ? [1] : [1, 2], slot: hasOne ? 1 : powerCtrl.selectedBatteryInstance }
}

export const GoPower = () => <ChargerPage />
/**
 * The flag changes some labels, leaves out the last maintenance cycle, doubles the generated
 * energy and adds the rated limits at the end.
 */
export const GoPowerDalwyn = () => <ChargerPage isDalwyn />

/** A Dalwyn counts each kWh twice, and also shows what the charger was built for. */
function ChargerPage({ isDalwyn = false }) {
  const { charger, slot } = useGoPower()
  if (!charger) return null
  // The slot becomes part of the field name: slot 2 reads powerGeneration2.
  const generation = charger[`powerGeneration${slot}`]
  // Only a number can be doubled: 3.5 becomes 7. Zero and NaN are falsy after doubling and turn
  // into an empty text, as does a reading that is not a number.
  const doubled = typeof generation === 'number' ? 2 * generation || '' : ''
  // Rows that do not apply are passed to Readings as false. The battery temperature needs both
  // slot 1 and a thermometer, so it is not listed while battery 2 is selected.
  return (
    <Page keys={<ChargerKeys />}>
      <BoxHead title="Solar Panel" />
      <Gauges
        of={[
          ['Power', charger.getChargerWatts(), 'W'],
          ['Voltage', charger.getChargerVolts(), 'V'],
          ['Current', charger.getChargerAmps(), 'A'],
        ]}
      />
      <BoxHead title="Go Power! Controller" />
      <Readings of={[['Internal Temperature', charger.getBoardTemp()]]} />
      <Battery of={[charger.getBatteryWatts(slot), charger.getBatteryVolts(slot), charger.getBatteryAmps(slot)]} />
      <Readings
        of={[
          [isDalwyn ? 'Operating State:' : 'Charge Mode:', charger.getChargeMode(slot)],
          slot === 1 &&
            charger.hasThermometer(slot) && [
              isDalwyn ? 'Battery Thermistor (Charger):' : 'Temperature:',
              charger.getBatteryTemp(slot),
            ],
          !isDalwyn && ['Last Maintenance Cycle:', `${charger.lastMaintenanceCycle} Days Ago`],
          ['Battery Type:', charger.getBatteryType(slot)],
        ]}
      />
      <Generation kWh={isDalwyn ? doubled : generation} days={charger.totalOperatingDays} />
      <Days week={isDalwyn ? '7 Day Avg.' : '7 Day Total'} ampereHours={kind => charger.getHistory(slot, kind)} />
      {isDalwyn && (
        <>
          <BoxHead title="Details" />
          <Readings
            of={[
              ['Max Rated Charge Voltage:', `${charger.getMaxBatteryVolts()} V`],
              ['Max Rated Charge Current:', `${charger.getMaxBatteryAmps()} A`],
              ['Max Rated Panel Voltage:', `${charger.getMaxSolarVolts()} V`],
              ['Max Rated Panel Current:', `${charger.getMaxSolarAmps()} A`],
              ['Max Rated Over Power:', `${charger.maxSolarPower} W`],
            ]}
          />
        </>
      )}
    </Page>
  )
}

/** All chargers as one. What cannot be added is that of the charger on view. */
export function CumulativeGoPower() {
  const { powerSvc } = useServices()
  // The charger supplies charge mode, temperature and operating days, while the slot also selects
  // which battery the sums of powerSvc are for.
  const { charger, slot } = useGoPower()
  if (!charger) return null
  // The totals are rounded here, before Battery gets them, whereas ChargerPage passes on the
  // charger's readings as they come. No keys are given to Page, since there is no single charger
  // to choose.
  return (
    <Page>
      <BoxHead title="Solar Panel" />
      <AllPanels />
      <Battery
        of={[
          rounded(powerSvc.getBatteryTotalPower(slot)),
          rounded(powerSvc.getAverageBatteryVolts(slot)),
          rounded(powerSvc.getBatteryAmperageSum(slot)),
        ]}
      />
      <Readings
        of={[
          ['Charge Mode:', charger.getChargeMode(slot)],
          charger.hasThermometer(slot) && ['Temperature:', charger.getBatteryTemp(slot)],
          ['Last Maintenance Cycle:', `${powerSvc.getHighestLastMaintenanceCycle()} Days Ago`],
        ]}
      />
      <Generation kWh={powerSvc.getMaxTotalPowerGeneration(slot)} days={charger.totalOperatingDays} />
      <Days week="7 Day Total" ampereHours={kind => powerSvc.getCompleteHistory(slot, kind)} />
    </Page>
  )
}

/**
 * Shows the rated limits of the charger found by useGoPower. They are the same five that a Dalwyn
 * lists under its details, so a change to one list probably concerns the other.
 */
export function GoControllerStatus() {
  const { charger } = useGoPower()
  if (!charger) return null
  return (
    <DevicePage icon="img/vardane/solar.svg" title="Controller Details" back={['goSolarCharger', 'Go Power!']}>
      <BoxHead title={charger.displayName} />
      <Readings
        of={[
          ['Max Batt. Voltage:', `${charger.getMaxBatteryVolts()} V`],
          ['Max Batt. Current:', `${charger.getMaxBatteryAmps()} A`],
          ['Max Solar In. Volt:', `${charger.getMaxSolarVolts()} V`],
          ['Max Solar In. Curr:', `${charger.getMaxSolarAmps()} A`],
          ['Max Solar Power:', `${charger.maxSolarPower} W`],
        ]}
      />
    </DevicePage>
  )
}

/** What the home screen shows of the chargers. */
export function GoPowerWidget() {
  const services = useServices()
  const { HomeCtrl, powerSvc } = services
  // The title doubles as a marker: if solarName gives back the same text, no single charger is
  // named and the link reads "All". The label of the link keeps the full name in both cases.
  const [title, name] = ['Go Power!', solarName(services)]
  return (
    <>
      <BoxHead icon="img/vardane/solar.svg" title={title}>
        <JumpToPage to={goPowerScreen(services)} label={name}>
          {name === title ? 'All' : name}
        </JumpToPage>
      </BoxHead>
      {powerSvc.power.dcPower?.solar?.cumulativeCharger ? (
        <AllPanels />
      ) : (
        <>
          <ChargerKeys />
          <Gauges
            of={[
              ['Panel Volts', HomeCtrl.updateSolarWidget('chargerVolts'), 'V'],
              ['Panel Current', HomeCtrl.updateSolarWidget('chargerAmps'), 'A'],
              ['Panel Power', HomeCtrl.updateSolarWidget('chargerWatts'), 'W'],
            ]}
          />
        </>
      )}
    </>
  )
}

/** What all chargers get from their panels: the sum of the power and of the current, and the mean of the volts. */
function AllPanels() {
  const { HomeCtrl, powerSvc } = useServices()
  // Only the units change: with the charger buttons in use they say that the power and current are
  // totals and the voltage is an average. The values are the same either way.
  const [watts, volts, amperes] = powerSvc.solarChargerButtons ? ['Wtot', 'Vavg', 'Asum'] : ['W', 'V', 'A']
  return (
    <>
      <Gauges of={[['Panel Power', HomeCtrl.updateSolarWidget('totalChargerWatts'), watts]]} />
      <Readings
        of={[
          ['Panel Volts', `${HomeCtrl.updateSolarWidget('chargerVoltsAverage')} ${volts}`],
          ['Panel Current', `${HomeCtrl.updateSolarWidget('panelAmpSum')} ${amperes}`],
        ]}
      />
    </>
  )
}

// The parts of a page

function Page({ keys, children }: { keys?: ComponentChildren; children: ComponentChildren }) {
  // The way back comes from useDcPage rather than being fixed as in GoControllerStatus.
  return (
    <DevicePage icon="img/vardane/solar.svg" title="Go Power!" back={useDcPage()} tabs={keys}>
      {children}
    </DevicePage>
  )
}

/** What a battery gets, and the keys that choose one of two. */
function Battery({ of: [watts, volts, amperes] }: { of: Reading[] }) {
  const { powerCtrl } = useServices()
  const { charger, slot, slots } = useGoPower()
  // Every mode other than these two counts as charging, so a new idle mode has to be added here or
  // the icon will show the battery as charging.
  const isCharging = !['Not Charging', 'Disabled'].includes(charger?.getChargeMode(slot) ?? '')
  return (
    <>
      <BoxHead
        icon={
          <span class={isCharging ? 'good' : 'quiet'}>
            <Icon
              path={`img/vardane/${isCharging ? 'batteryCharging' : 'battery'}.svg`}
              name={isCharging ? 'Charging' : 'Not charging'}
            />
          </span>
        }
        title="Battery"
      />
      {slots.length > 1 && (
        <Choice
          options={slots.map(slot => [slot, String(slot)])}
          label="Battery"
          current={slot}
          choose={slot => {
            // This is the only place in these pages that changes the slot. All callers of
            // useGoPower follow it, so the readings outside this box move to the other battery
            // too.
            powerCtrl.selectedBatteryInstance = slot
          }}
        />
      )}
      <Gauges
        of={[
          ['Power', watts, 'W'],
          ['Voltage', volts, 'V'],
          ['Current', amperes, 'A'],
        ]}
      />
    </>
  )
}

/**
 * The energy is shown as given; doubling or taking a maximum is up to the caller.
 */
function Generation({ kWh, days }: { kWh: Reading; days: Reading }) {
  return (
    <>
      <BoxHead title="History" />
      <Gauges of={[['Cumulative Power Generation', kWh, 'kWh']]} />
      <p class="quiet">{days} Total Operating Days</p>
    </>
  )
}

interface Chart {
  /** What the last of its bars is called. */
  week: string
  /**
   * Called once for each bar. This lets a page pass either the history of one charger or that of
   * all, with the slot already bound.
   */
  ampereHours: (kind: keyof History) => Reading
}

/** In ampere-hours: a full bar. A bar is never quite empty. */
const FULL = 200
/**
 * In percent, unlike FULL. It equals 4 Ah, so a day with 1 Ah has the same bar as one with none,
 * and only the figure beside it tells them apart.
 */
const LEAST = 2

/** What the battery got on the last days. */
function Days({ week, ampereHours }: Chart) {
  // The order here is the order on screen. The first three labels are fixed, while the caller
  // words the last one.
  const rows: [keyof History, string][] = [
    ['today', 'Today'],
    ['yesterday', 'Yesterday'],
    ['twoDays', '2 Days Ago'],
    ['weekAvg', week],
  ]
  return rows.map(([kind, label]) => {
    const value = ampereHours(kind)
    // With FULL at 200, 50 Ah gives 25 percent. 250 Ah gives 125, which is cut to 100 below, and a
    // text that is no number gives NaN, which falls back to 0 and is then raised to LEAST. The
    // printed figure is not limited.
    const percent = (100 * Number(value)) / FULL
    return (
      <div key={kind} class="tank day">
        <span>{label}</span>
        <LevelBar percent={Math.min(Math.max(percent || 0, LEAST), 100)} />
        <span>{value} Ah</span>
      </div>
    )
  })
}
