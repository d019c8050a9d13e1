/*
 * Shows the state of an Orvath generator, and above it the generator controls where they are
 * wanted. The readings come from the AC data of powerSvc, apart from the frequency, which
 * powerCtrl works out. Each has a fallback, so the page also draws before any data has come.
 */
import { HvacUtilities } from '../../common/HvacUtilities'
import { BoxHead } from '../parts/boxHead'
import { JumpToPage } from '../parts/jumpToPage'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { Batteries } from './batteries'
import { GeneratorHead, GeneratorHours, GeneratorKeys } from './generator'

/** What a generator by Orvath tells of itself. It can also be stopped from here over the remote link. */
export function OrvathGenStatus() {
  const { RootState, backendSvc, hvacSvc, powerCtrl, powerSvc } = useServices()
  const { views } = backendSvc
  const { ags, BatteryStartVolts, genLoad, genOilPressure, genSpeed, genTemp } = powerSvc.power.acPower ?? {}
  const hasGenerator = RootState.forceGenerator || RootState.hasGenerator
  // Any one of these views counts as a power page. If there is one, the controls are left out here
  // unless the ignorepowerpages flag is set.
  const hasPowerPage = views.acSettings || views.dcSettings || views.powerPage
  const isCelsius = hvacSvc.tempUnits === 'Celsius'
  // The reading is in Celsius, so it is converted only for the other unit. Rounding is downward:
  // 25.7 °C shows as 25. A missing reading skips the conversion and is shown as 0.
  const degrees = genTemp && Math.floor(isCelsius ? genTemp : HvacUtilities.convertToFahrenheit(genTemp))
  // The fallbacks differ on purpose of the operator: oil pressure and run time use ??, so a
  // reported 0 is kept, while || on the start battery turns 0 into "0.0".
  return (
    <div class="contentArea">
      {hasGenerator && (!hasPowerPage || Boolean(RootState.named.ignorepowerpages)) && (
        <section class="contentBox">
          <GeneratorHead />
          <GeneratorKeys />
          <GeneratorHours />
        </section>
      )}
      <section class="contentBox lines">
        <BoxHead icon="img/vardane/generator.svg" title="Generator Status">
          <JumpToPage to="home">Home Page</JumpToPage>
        </BoxHead>
        <Batteries />
        <Readings
          of={[
            ['Load', `${genLoad || 0} %`],
            ['Speed', `${genSpeed || 0} RPM`],
            ['Temperature', `${degrees || 0} ${isCelsius ? '°C' : '°F'}`],
            ['Oil Pressure', genOilPressure ?? '--'],
            ['Start Battery Voltage', `${BatteryStartVolts || '0.0'} V`],
            ['Frequency', `${powerCtrl.generatorFrequency() || 0} Hz`],
            ['Run Time', `${ags?.genRunTimeHours ?? '0.0'} Hrs`],
          ]}
        />
      </section>
    </div>
  )
}
