/*
 * Draws two warnings about an Onan generator, a fault and an inverter that runs hot. Both take
 * their data from powerSvc.onan and render nothing when that is absent. They differ in how they
 * end: the fault is released through a method of onan, the temperature warning by lowering its
 * flag.
 */
import { touch } from '../../app/core/gestures'
import { PopUp } from '../parts/popUp'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'

export function OnanFault() {
  const { onan } = useServices().powerSvc
  if (!onan) return null
  // Read anew on each render, so the pop-up follows currentFault if that changes while it is open.
  const { code, description, name } = onan.currentFault
  return (
    <PopUp title="Onan RV Power Fault">
      <Readings
        of={[
          ['Generator Status', 'Fault Condition'],
          [code, name],
        ]}
      />
      <p>{description}</p>
      <div class="keyRow">
        <button class="bttn" {...touch(() => onan.releaseWarning(true))}>
          Clear Fault
        </button>
      </div>
    </PopUp>
  )
}

/** The inverter of the generator is too hot. */
export function OnanTemperature() {
  const { onan } = useServices().powerSvc
  if (!onan) return null
  // Hides the warning and nothing more; the generator is not shut down by this key.
  const close = () => {
    onan.inverterTempWarning = false
  }
  return (
    <PopUp title="Onan Inverter Temperature Warning">
      <p>
        Inverter temperature reaching dangerous levels.
        <br />
        Shut down the generator.
      </p>
      <Readings of={[['Inverter Temperature', onan.inverterTempText]]} />
      <div class="keyRow">
        <button class="bttn" {...touch(close)}>
          Close Warning
        </button>
      </div>
    </PopUp>
  )
}
