/*
 * Draws the keys of one seat: heat levels when its function is 'temp', rows of directions
 * otherwise. A direction key is a CircuitKey tied to the refName listed in seat.systems. A heat
 * key calls the seating controller instead, and it is lit by the circuits in RootState rather than
 * by the touch.
 */
import { touch } from '../../app/core/gestures'
import type { HeatLevel, Seat } from '../../app/devices/seating/seatingSvc'
import { CircuitKey, pictureOf } from '../parts/circuitKey'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

interface OfSeat {
  seat: Seat
}

/**
 * The first of each pair is the level that is sent. The second is both the text on the key and the
 * end of a circuit name, so rewording it would break the lookup of the state.
 */
const levels: [HeatLevel, string][] = [
  ['high', 'High'],
  ['med', 'Med'],
  ['low', 'Low'],
]

/** Moves a seat, or warms it. */
export function SeatKeys({ seat }: OfSeat) {
  return seat.function === 'temp' ? <HeatLevels seat={seat} /> : <Controls seat={seat} />
}

/** A row of directions for each thing about a seat that moves. */
function Controls({ seat }: OfSeat) {
  const icon = pictureOf(seat.image)
  // A control called 'unknown' is left out of the label: a seat 'Driver' gives 'Driver up', while
  // its control 'recline' gives 'Driver recline up'.
  const nameOf = (control: string) => (control === 'unknown' ? seat.name : `${seat.name} ${control}`)
  return (
    <>
      {Object.entries(seat.systems ?? {}).map(([control, directions]) => (
        <div key={control}>
          {control !== 'unknown' && <p class="quiet">{control}</p>}
          <div class={icon && 'speeds'}>
            {icon && <Icon path={icon} />}
            <div class="keyRow">
              {Object.entries(directions).map(([direction, refName]) => (
                <CircuitKey key={refName} refName={refName} moves label={`${nameOf(control)} ${direction}`}>
                  {direction}
                </CircuitKey>
              ))}
            </div>
          </div>
        </div>
      ))}
    </>
  )
}

function HeatLevels({ seat }: OfSeat) {
  const { RootState, seatingCtrl } = useServices()
  return (
    <div class="speeds">
      <Icon path="img/vardane/heat.svg" />
      <div class="segments">
        {levels.map(([level, name]) => {
          // For the refName 'seat1' and the name 'High' this reads the circuit 'seat1HeatHigh'. A
          // circuit that is not there counts as off.
          const isOn = RootState.circuits[`${seat.refName}Heat${name}`]?.state === true
          return (
            <button
              key={level}
              class={isOn ? 'bttn activeBttn' : 'bttn'}
              aria-label={`${seat.name} ${name}`}
              aria-pressed={isOn}
              {...touch(() => seatingCtrl.heat(seat, level))}
            >
              {seat.heat?.[level] && name}
            </button>
          )
        })}
      </div>
    </div>
  )
}
