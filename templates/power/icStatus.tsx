/*
 * Lists what an inverter with its charger reports, for the first or the second unit. Unit gathers
 * the values from three places: the leg object of that unit, functions of powerCtrl that take the
 * unit number, and the DC data of powerSvc. The settings of the configuration then decide which
 * rows stay.
 */
import { BoxHead } from '../parts/boxHead'
import { EntryRow } from '../parts/entryRow'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { PowerPage } from './powerPage'
import { XantrexSettings } from './xantrex'

/** What the inverter tells of itself and its charger, or of the second unit. */
export const IcStatus = () => <Unit unit={1} />
export const IcStatus2 = () => <Unit unit={2} />

function Unit({ unit }: { unit: 1 | 2 }) {
  const { RootState, backendSvc, powerCtrl, powerSvc } = useServices()
  const { inverter, power } = powerSvc
  const { batterySystem, boardTemperature } = power.dcPower ?? {}
  // Without settings the empty object makes every hide flag undefined, so those rows are shown.
  // bridgeState works the other way round: its row appears only if it is set.
  const settings = power.acPower?.inverter ?? {}
  // If this is set, it takes the place of the inverter state and of the charge rate.
  const { emsDisableText } = RootState
  const { views } = backendSvc
  // The inverter state and charge rate are listed only if the configuration has a DC page or the
  // common power page.
  const hasDcSide = views.dcSettings || views.powerPage
  // A Volta system swaps the charge rate for the state of charge, and adds the board temperature
  // once one is known.
  const isVolta = batterySystem === 'volta'
  const chargeRate = unit === 1 ? inverter.chargeRate : inverter.chargeRate2
  // The number of the unit picks leg1 or leg2. The field in is renamed because it is a reserved
  // word.
  const { in: input, out, _icFirmwareRev, _icModel } = inverter[`leg${unit}`]
  // hideChargeRate counts for the first unit only, and so does the link to the generator settings.
  // The bridge firmware is read from the inverter as a whole, so both units show the same one.
  return (
    <PowerPage>
      <section class="contentBox lines">
        <BoxHead icon="img/vardane/dcPower.svg" title={unit === 1 ? 'I / C Status' : 'I / C 2 Status'} />
        <Readings
          of={[
            hasDcSide && ['Inverter', emsDisableText ?? powerCtrl.inverterState(unit)],
            hasDcSide &&
              !isVolta &&
              !(unit === 1 && settings.hideChargeRate) && ['Charge Rate', `${emsDisableText ?? chargeRate}%`],
            ['DC Voltage', `${powerCtrl.getVoltage(unit)} V`],
            ['DC Current', `${powerCtrl.getCurrent(unit)} A`],
            isVolta && ['State of Charge', `${powerCtrl.stateOfCharge() ?? '---'} %`],
            isVolta && boardTemperature !== undefined && ['Board Temperature', `${boardTemperature}°`],
            ['AC Out Volts', `${out._volts} V`],
            ['AC Out Freq.', `${out._frequency} Hz`],
            !settings.hideVolts && ['AC Input Volts', `${input._volts} V`],
            !settings.hideInputFreq && ['AC Input Freq.', `${input._frequency} Hz`],
            !settings.hideFirmRev && ['I/C Firmware Rev', _icFirmwareRev],
            !settings.hideModel && ['I/C Model', _icModel],
            settings.bridgeState && ['Bridge Firmware', inverter._bridgeFirmware],
          ]}
        />
        {!settings.hideXantrexSettings && <XantrexSettings />}
        <EntryRow label="DC Power" to="dcSettings" />
        {unit === 1 && views.onanGenerator && <EntryRow label="Gen. Settings" to="onanGenerator" />}
      </section>
    </PowerPage>
  )
}
