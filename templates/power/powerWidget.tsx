/*
 * Draws the power box of the home screen, from the main gauges down to the rows of single devices.
 * What it holds depends on whether the coach has power pages: with them it shows short states and
 * links, without them the generator and automatic start are operated right here. Glance, States
 * and InverterKey each fetch the services themselves, so PowerWidget passes them nothing.
 */
import { BoxHead } from '../parts/boxHead'
import { CircuitKey } from '../parts/circuitKey'
import { EntryRow } from '../parts/entryRow'
import { Gauges } from '../parts/gauges'
import { JumpToPage } from '../parts/jumpToPage'
import { useServices } from '../useServices'
import { AcLines } from './acSource'
import { Ags, hasAutomaticStart } from './ags'
import { Batteries } from './batteries'
import { DeviceRows } from './deviceRows'
import { Generator } from './generator'
import { UtilityKeys } from './utilityKeys'

/** What the home screen shows of the power: all of it at a glance, and the way to its pages. */
export function PowerWidget() {
  const services = useServices()
  const { RootState, backendSvc, powerSvc } = services
  const { acSettings, dcSettings, powerPage } = backendSvc.views
  const { acPower } = powerSvc.power
  // This decides between the two layouts. The common power page counts for both AC and DC, so it
  // brings both links in the heading.
  const hasPages = acSettings || dcSettings || powerPage
  const startsByItself = hasAutomaticStart(services)
  // The line to the settings of the automatic start is added only without power pages, since no
  // link in the heading leads to acSettings then.
  return (
    <>
      <BoxHead icon="img/vardane/agsIcon.svg" title="Power">
        {(acSettings || powerPage) && (
          <JumpToPage to="acSettings" label="AC Settings">
            AC
          </JumpToPage>
        )}
        {(dcSettings || powerPage) && (
          <JumpToPage to="dcSettings" label="DC Settings">
            DC
          </JumpToPage>
        )}
      </BoxHead>
      <Glance />
      <Batteries isBeside />
      {hasPages ? (
        <>
          {!acPower?.hideTransferSwitch && <AcLines />}
          <States />
        </>
      ) : (
        <>
          {(RootState.forceGenerator || RootState.hasGenerator) && <Generator />}
          {startsByItself && <Ags />}
        </>
      )}
      <UtilityKeys of={powerSvc.dcUtils} />
      <UtilityKeys of={powerSvc.acUtils} />
      {powerSvc.inverterPowerButton && <InverterKey />}
      {startsByItself && !hasPages && <EntryRow label={`${acPower?.ags?.name} Settings`} to="acSettings" />}
      <DeviceRows isAtHome />
    </>
  )
}

/** What matters most of the power. */
function Glance() {
  const { powerCtrl, powerSvc } = useServices()
  const gauge = powerCtrl.houseGauge()
  const volts = powerCtrl.houseVolts()
  // An entry without a value is falsy and gives no gauge, so 0 volts also leaves out "House". A
  // gauge in volts keeps its own name, and any other is called "Charge". The amperes of the house
  // and of shore depend on a setting and on the connection, not on their value, so a 0 is still
  // shown there.
  return (
    <Gauges
      of={[
        volts && ['House', volts, 'V'],
        gauge && [gauge.unit === 'V' ? gauge.name : 'Charge', gauge.reading, gauge.unit, gauge.level],
        powerSvc.power.homeAmps && ['Amps', powerCtrl.houseCurrent(), 'A'],
        powerCtrl.isOnShore() && ['Shore', powerCtrl.shoreAmperes(), 'A'],
      ]}
    />
  )
}

function States() {
  const services = useServices()
  const { dgnSvc, powerCtrl, powerSvc } = services
  const { inverter, power } = powerSvc
  // The settings are renamed because inverter already stands for the live readings of powerSvc.
  // All parts may be missing, hence the optional access below.
  const { ags, generator, genText, inverter: settings } = power.acPower ?? {}
  // Inverters on a Cerbo replace this one: a single one of them removes both the charger and the
  // inverter state.
  const hasInverter = powerSvc.cerboInverters().length === 0
  // Either of the two start circuits proves that there is a generator, unlike PowerWidget, which
  // goes by the flags of RootState.
  const hasGenerator = dgnSvc.checkCircuit('genStart') || dgnSvc.checkCircuit('velkoGenStart')
  return (
    <div class="statusArea">
      {hasInverter && !settings?.hideCharger && <span>Charger: {inverter.chargerStatus[0]}</span>}
      {hasInverter && <span>Inverter: {powerCtrl.inverterState()}</span>}
      {hasAutomaticStart(services) && (
        <span>
          {ags?.name}: {powerSvc.agsState()}
        </span>
      )}
      {hasGenerator && !generator?.hideGen && (
        <span class={genText === 'Fault' ? 'warning' : ''}>
          {ags?.hasAes ? 'Engine' : 'Generator'}: {genText}
        </span>
      )}
    </div>
  )
}

function InverterKey() {
  const { RootState, dgnSvc, powerSvc } = useServices()
  const refName = 'inverterPowerButton'
  // A fault is shown only while the circuit is on; with the state false or unknown the key looks
  // normal even if the fault status is set.
  const isFaulty = powerSvc.inverterFaultStatus && RootState.circuits[refName]?.state === true
  // The commands are empty because drive does the sending. It acts on the release of a press
  // alone, so one touch sends one message, and other events give false. The same refName serves
  // the state, the key and the message.
  return (
    <CircuitKey
      refName={refName}
      icon="img/vardane/power.svg"
      active={isFaulty ? 'flashit' : undefined}
      commands={{}}
      drive={event => event === 'pressRelease' && dgnSvc.configCan(refName, event)}
    >
      Inverter {isFaulty && 'Fault'}
    </CircuitKey>
  )
}
