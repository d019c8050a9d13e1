/*
 * Builds the help for the solar pages out of topics that fit the chargers present. The flag
 * hasFSIChargers decides between two descriptions of the charger, and further topics follow for
 * each plain make, for Future Solutions and for Go Power. Fields lays out fixed pairs of name and
 * meaning, whereas Ratings reads live figures from powerSvc.
 */
import { RatedSolarController } from '../../classes/Power/RatedSolarController'
import { type Reading, rounded } from '../../classes/Power/solarReadings'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { useServices } from '../useServices'
import { hasGoPower } from './deviceRows'

export function SolarHelp() {
  const services = useServices()
  const { navSvc, powerSvc } = services
  const { goPower, hasFSIChargers, plainSolarChargers } = powerSvc
  // The set keeps one entry for each type, so two chargers of the same make yield one topic, and
  // the make can serve as its key.
  const plainMakes = new Set(plainSolarChargers.map(({ type }) => type))
  // The topics for plain makes are left out as soon as hasFSIChargers is set. The one for Future
  // Solutions needs more than that flag: no goPower, no plain make, and fsiSolarCharger as the
  // current screen.
  return (
    <HelpOverlay title="Solar">
      <HelpTopic title="Panel">
        Voltage and Amperage readings directly from the solar panel. Power is in Watts, calculated from the Voltage and
        Amperage readings.
      </HelpTopic>
      <HelpTopic title="Charger">
        {hasFSIChargers ? (
          <>
            Here is where all charger information can be viewed
            <Fields
              of={[
                ['Solar Volt', 'Charger voltage'],
                ['Solar Curr', 'Charger amps'],
                ['Batt Volt', 'Battery voltage'],
                ['Batt Curr', 'Battery amps'],
              ]}
            />
          </>
        ) : (
          <>
            The colored dot next to "Charger" represents the Operating Status of the Charger. Black is off. Green is on.
            Red is an error. Yellow is standby. Blue is an unknown reading
            <Fields
              of={[
                ['Volts', 'Charger voltage'],
                ['Amps', 'Charger amps'],
                ['Rate', 'Percent charge rate'],
                ['Mode', 'Charge state'],
              ]}
            />
          </>
        )}
      </HelpTopic>
      {!hasFSIChargers &&
        Array.from(plainMakes, make => (
          <HelpTopic key={make} title={make}>
            <Fields
              of={[
                ['Max Amps', 'Maximum amperage'],
                ['Battery Type', 'Selected battery type'],
              ]}
            />
          </HelpTopic>
        ))}
      {hasFSIChargers && !goPower && plainMakes.size === 0 && navSvc.currentScreen === 'fsiSolarCharger' && (
        <HelpTopic title="Future Solutions">
          Select any solar controller on this page to view their respective diagnostics
        </HelpTopic>
      )}
      {hasGoPower(services) && (
        <HelpTopic title="Go Power!">
          <Fields
            of={[
              ['Battery Type', 'Displays type of battery being charged'],
              ['Internal Temp', "Temperature of the charger's hardware"],
            ]}
          />
          <Ratings />
        </HelpTopic>
      )}
    </HelpOverlay>
  )
}

/** What the names on the page mean. */
function Fields({ of }: { of: [name: string, meaning: string][] }) {
  // The name doubles as the key, so a name may occur only once within a list.
  return of.map(([name, meaning]) => (
    <span key={name}>
      <br />"{name}" - {meaning}
    </span>
  ))
}

/** What the first charger was built for, or all where they are shown as one. */
function Ratings() {
  const { powerSvc } = useServices()
  // Skips index 0: the first charger sits at index 1 of solarChargers, in line with the history
  // calls elsewhere that count from 1.
  const [, first] = powerSvc.solarChargers
  // Guards the getters below, which are called on the first charger even when the figures for all
  // are shown. An empty slot fails the test as well.
  if (!(first instanceof RatedSolarController)) return null
  const isCumulative = powerSvc.power.dcPower?.solar?.cumulativeCharger
  // Each row carries both figures, and the flag picks one when the row is drawn. With
  // cumulativeCharger set, 'Max Solar Power' shows getMaxTotalPower(); without it,
  // first.maxSolarPower. A new row needs both, in this order, or the wrong one appears.
  const ratings: [name: string, ofAll: Reading, ofFirst: Reading, unit: string][] = [
    ['Max Batt. Voltage', rounded(powerSvc.getMaxAverageBatteryVolts()), first.getMaxBatteryVolts(), 'V'],
    ['Max Batt. Current', rounded(powerSvc.getBatteryMaxAmperageSum()), first.getMaxBatteryAmps(), 'A'],
    ['Max Solar In. Volt', rounded(powerSvc.getMaxAverageChargerVolts()), first.getMaxSolarVolts(), 'V'],
    ['Max Solar In. Curr', rounded(powerSvc.getMaxAmperageSum()), first.getMaxSolarAmps(), 'A'],
    ['Max Solar Power', powerSvc.getMaxTotalPower(), first.maxSolarPower, 'W'],
  ]
  return ratings.map(([name, ofAll, ofFirst, unit]) => (
    <span key={name}>
      <br />
      {name} - {isCumulative ? ofAll : ofFirst} {unit}
    </span>
  ))
}
