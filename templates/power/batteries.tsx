import type { ComponentChildren } from 'preact'
import { BoxHead } from '../parts/boxHead'
import { Gauges } from '../parts/gauges'
import { JumpToPage } from '../parts/jumpToPage'
import { LevelBar } from '../parts/levelBar'
import { useServices } from '../useServices'

/** How full each battery is, by its state of charge or its volts; `isBeside` what shows the house battery already. */
export function Batteries({ isBeside = false }) {
  const { powerCtrl } = useServices()
  const house = isBeside ? undefined : powerCtrl.houseGauge()
  return [...(house ? [house] : []), ...powerCtrl.otherGauges()].map(({ name, reading, unit, level }) => (
    <div key={name} class="tank">
      <span>{name}</span>
      <LevelBar {...level} />
      <span>
        {reading} {unit}
      </span>
    </div>
  ))
}

/** The house battery, if the coach has one, and what else its box holds; without that it leads to the page that has more. */
export function HouseBattery({ children }: { children?: ComponentChildren }) {
  const { powerCtrl, powerSvc } = useServices()
  const gauge = powerCtrl.houseGauge()
  const { house } = powerSvc.batteries
  const charge = powerCtrl.stateOfCharge()
  return (
    <section class="contentBox">
      <BoxHead icon="img/vardane/battery.svg" title={gauge ? `${gauge.name} Battery` : 'Batteries'}>
        {!children && (
          <JumpToPage to="dcSettings" label="All batteries">
            DC
          </JumpToPage>
        )}
      </BoxHead>
      {gauge && (
        <>
          <Gauges
            of={[
              house && ['Voltage', house.outVoltage, 'V'],
              charge !== undefined && ['Charge', charge, '%'],
              house && ['Current', String(powerCtrl.houseCurrent()).replace(/^-(?=\d)/, '−'), 'A'],
            ]}
          />
          <LevelBar {...gauge.level} />
        </>
      )}
      {children}
    </section>
  )
}
