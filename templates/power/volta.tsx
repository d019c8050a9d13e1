/*
 * Shows a Volta battery system and operates its breaker size and inverter. Both the readings and
 * the commands go to the same object, powerSvc.volta.house, and Charge draws its state of charge
 * as a ring with a needle.
 */
import { touch } from '../../app/core/gestures'
import { numberOf } from '../../classes/Power/PowerBasics'
import type { Volta } from '../../classes/Power/Volta'
import { BoxHead } from '../parts/boxHead'
import { Readings } from '../parts/readings'
import { Stepper } from '../parts/stepper'
import { useServices } from '../useServices'
import { DevicePage } from './devicePage'

export function VoltaStatus() {
  const { hvacSvc, powerSvc } = useServices()
  const { house } = powerSvc.volta
  if (!house) return null
  // The key takes its text from inverterStatus but its active look and pressed state from
  // isInverterOn, so the two have to change together in Volta.
  const { inverterStatus, isInverterOn: isOn } = house
  return (
    <DevicePage title="VOLTA">
      <Charge battery={house} />
      <BoxHead title="BATTERY STATUS" />
      <Readings
        of={[
          [house.timeText, house.time],
          ['Power', `${house.power} W`],
          ['Temperature', `${house.temperature} °${hvacSvc.tempUnits.charAt(0)}`],
        ]}
      />
      <Stepper name="Breaker" less={() => house.changeBreakerSize('down')} more={() => house.changeBreakerSize('up')}>
        Breaker : {house.breakerSize} A
      </Stepper>
      <div class="row">
        <span class="quiet">Inverter</span>
        <button
          class={isOn ? 'bttn activeBttn' : 'bttn'}
          aria-label={`Inverter ${inverterStatus}`}
          aria-pressed={isOn}
          {...touch(() => house.inverterToggle())}
        >
          {inverterStatus}
        </button>
      </div>
    </DevicePage>
  )
}

/**
 * The needle position goes straight into the CSS property rotate, so Volta has to supply it as a
 * complete CSS angle.
 */
function Charge({ battery: { socNeedlePosition, stateOfCharge } }: { battery: Volta }) {
  const { powerCtrl } = useServices()
  // A state of charge that is no number has no level: the ring then gets the class 'off', and
  // levelBySOC isn't asked at all.
  const isKnown = !Number.isNaN(numberOf(stateOfCharge))
  return (
    <div class={`ring ${isKnown ? powerCtrl.levelBySOC(stateOfCharge, 10, 20).color : 'off'}`}>
      <i style={{ rotate: socNeedlePosition }} />
      <b class="reading">
        {stateOfCharge}
        <small>%</small>
      </b>
    </div>
  )
}
