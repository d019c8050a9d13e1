/*
 * Shows a Truma climate device as one of the climate pages, with a set point, a key for each of
 * its three parts and a status line. The device comes from externalHvacDeviceCtrl; until there is
 * one, only the header is drawn. Steps of the set point go to the device object itself, but
 * touches of the keys go through the controller, whose touched part gets a flashing dot.
 */
import { touch } from '../../app/core/gestures'
import { isPicture, markup } from '../../app/core/markup'
import type { Truma, TrumaPart } from '../../classes/Heaters/Truma'
import { isRecord } from '../../common/records'
import { ClimateHeader } from '../climate/climateHeader'
import { Icon } from '../parts/icon'
import { Readings } from '../parts/readings'
import { Stepper } from '../parts/stepper'
import { useServices } from '../useServices'

const parts: TrumaPart[] = ['airHeater', 'waterHeater', 'energyMode']

/** The climate device of another maker, as a page among those of the rooms. */
export function ExternalHvacDevice() {
  const { backendSvc, externalHvacDeviceCtrl, hvacSvc } = useServices()
  const { heater } = externalHvacDeviceCtrl
  const { Hvac, hvacButtons } = hvacSvc
  // The header needs the room that stands for this device: the first one whose Hvac entry has the
  // type 'externalDevice'. Entries that are no records are passed over, and zone is undefined if
  // none fits.
  const zone = hvacButtons?.find(room => isRecord(Hvac[room]) && Hvac[room].type === 'externalDevice')
  return (
    <div class="contentArea">
      <section class="contentBox">
        <ClimateHeader icon={`img/${backendSvc.icons.hvac}`} title="Climate Control" current={zone} />
        {heater && <Heater heater={heater} />}
      </section>
    </div>
  )
}

function Heater({ heater }: { heater: Truma }) {
  const { externalHvacDeviceCtrl } = useServices()
  // While ableToSendCan is false, the stepper rests and the keys are marked as disabled. A set
  // point of 'OFF' is shown without a degree sign or unit.
  const { ableToSendCan, currentMessage, image, setPoint, units } = heater
  return (
    <>
      <div class="dial">
        <Stepper
          name="Set Point"
          less={() => heater.setPointDown()}
          more={() => heater.setPointUp()}
          rests={!ableToSendCan}
        >
          <b class="reading big">
            {setPoint}
            {setPoint !== 'OFF' && <small>°{units.tempUnits.charAt(0)}</small>}
          </b>
        </Stepper>
      </div>
      {isPicture(image) && <Icon path={image} />}
      <div class="buttonArea">
        {parts.map(part => (
          <button
            key={part}
            class={heater.isOn(part) ? 'bttn tile activeBttn' : 'bttn tile'}
            aria-pressed={heater.isOn(part)}
            aria-disabled={!ableToSendCan}
            {...touch(() => externalHvacDeviceCtrl.press(part))}
          >
            <b>
              {heater[part].stateDisplay} {externalHvacDeviceCtrl.touched === part && <i class="dot good flashit" />}
            </b>
            <span>{markup(heater[part].displayName)}</span>
          </button>
        ))}
      </div>
      <Readings of={[['Status:', currentMessage]]} />
    </>
  )
}
