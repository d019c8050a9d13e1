/*
 * Puts together the manual controls of one vent fan according to its attributes. VentFanKeys
 * chooses the parts, and each part hands its touches to ventFanSvc. What is lit or shown comes
 * back from the service, the fan and RootState.circuits, so a touch alone changes nothing on
 * screen. Circuits of a fan are named by its refName plus an ending such as Up, High or Intake,
 * which ties these keys to the circuit table.
 */
import { circuitTouch, touch } from '../../app/core/gestures'
import { markup, plain } from '../../app/core/markup'
import type { FanDirection, LidWay, VentFan } from '../../app/devices/climate/VentFan'
import { Choice } from '../parts/choice'
import { CircuitKey } from '../parts/circuitKey'
import { Icon } from '../parts/icon'
import { Stepper } from '../parts/stepper'
import { useServices } from '../useServices'

interface OfFan {
  fan: VentFan
}

/** What the owner can do with a vent fan by hand. */
export function VentFanKeys({ fan }: OfFan) {
  // A fan without attributes keeps just its power key. hasSpeedSelection has three cases: exactly
  // true gives a stepper, another truthy value gives a key for each speed, and a falsy one gives
  // neither, because SpeedKeys then returns null.
  const { attribute = {} } = fan
  return (
    <>
      <div class="keyRow">
        {attribute.hasLid && <LidKey fan={fan} way="Up" name={fan.upName} />}
        <PowerKey fan={fan} />
        {attribute.hasLid && <LidKey fan={fan} way="Down" name={fan.downName} />}
      </div>
      {attribute.hasSpeedSelection === true ? <SpeedSteps fan={fan} /> : <SpeedKeys fan={fan} />}
      {attribute.hasIntakeAndExaust && <Directions fan={fan} />}
      {attribute.hasTimer && <Timer fan={fan} />}
    </>
  )
}

function LidKey({ fan, way, name }: OfFan & { way: LidWay; name: string | undefined }) {
  const { ventFanSvc } = useServices()
  // Rain matters only on the way up, where openInRain takes over the touch. The key for closing
  // goes through driveLid in any weather.
  const isRainedOn = way === 'Up' && fan.rainActive
  return (
    <CircuitKey
      refName={`${fan.refName}${way}`}
      icon={`img/vardane/lid${way}.svg`}
      label={plain(`${fan.name} ${name}`)}
      idle="fanUpDn"
      holdInterval={500}
      commands={ventFanSvc.lidCommands(fan, way)}
      drive={event => (isRainedOn ? ventFanSvc.openInRain(fan, event) : ventFanSvc.driveLid(fan, way, event))}
    >
      {markup(name)}
    </CircuitKey>
  )
}

/** A fan without a power of its own starts at its lowest speed. */
function PowerKey({ fan }: OfFan) {
  const { ventFanSvc } = useServices()
  const { attribute, name, refName } = fan
  // The comparison binds tighter than ??, so this reads as the power state or else whether some
  // speed is on. A power state of false is an answer and stands even if a speed is reported; only
  // null or undefined falls through to the speed.
  const runs = ventFanSvc.fanPowerState(refName) ?? ventFanSvc.speedOf(fan) !== undefined
  // With a power of its own the fan is toggled once per touch. Otherwise the key uses the same
  // commands and the same driver as the LOW key in SpeedKeys.
  const touches = attribute?.hasToggleablePower
    ? touch(() => ventFanSvc.toggleFan(refName))
    : circuitTouch(ventFanSvc.speedCommands(fan, 'low'), event => ventFanSvc.driveSpeed(fan, 'low', event))
  return (
    <button
      class={`bttn tile ${runs ? 'activeBttn' : ''}`}
      aria-label={`${plain(name)} Fan`}
      aria-pressed={runs}
      {...touches}
    >
      <span class={runs ? 'fanRotateLow' : ''}>
        <Icon path="img/vardane/fanWhite.svg" />
      </span>
    </button>
  )
}

/**
 * Here speed is both the field of the fan and the argument for the service, part ends the circuit
 * name, and name is what the key says. They differ for the middle one: "mid" uses the circuit
 * ending "Mid" but reads MED. The order is that of the keys on screen.
 */
const speeds = [
  { speed: 'high', part: 'High', name: 'HIGH' },
  { speed: 'mid', part: 'Mid', name: 'MED' },
  { speed: 'low', part: 'Low', name: 'LOW' },
] as const

function SpeedKeys({ fan }: OfFan) {
  const { ventFanSvc } = useServices()
  // This is also reached by fans that have no choice of speed at all. For the others, a speed
  // whose field on the fan is empty gets no key.
  if (!fan.attribute?.hasSpeedSelection) return null
  return (
    <div class="segments">
      {speeds.map(
        ({ speed, part, name }) =>
          fan[speed] && (
            <CircuitKey
              key={speed}
              refName={`${fan.refName}${part}`}
              label={plain(`${fan.name} ${name}`)}
              commands={ventFanSvc.speedCommands(fan, speed)}
              drive={event => ventFanSvc.driveSpeed(fan, speed, event)}
            >
              {name}
            </CircuitKey>
          ),
      )}
    </div>
  )
}

function SpeedSteps({ fan }: OfFan) {
  const { ventFanSvc } = useServices()
  // An unknown power state counts as off here: the stepper rests and reads OFF. PowerKey differs,
  // as it then goes by the speed.
  const runs = ventFanSvc.fanPowerState(fan.refName) === true
  return (
    <Stepper
      name={`${plain(fan.name)} Speed`}
      rests={!runs}
      less={() => ventFanSvc.fanSpeedDown(fan)}
      more={() => ventFanSvc.fanSpeedUp(fan)}
    >
      <span>{runs ? `Speed: ${fan.fanSpeed ?? '--'}${fan.showFanSpeedInPercent ? '%' : ''}` : 'OFF'}</span>
    </Stepper>
  )
}

/**
 * The order matters beyond the display: should both circuits be on, the search in Directions stops
 * at Exhaust.
 */
const directions: [FanDirection, string][] = [
  ['Exhaust', 'Exhaust'],
  ['Intake', 'Intake'],
]

function Directions({ fan }: OfFan) {
  const { RootState, ventFanSvc } = useServices()
  // If neither circuit is on this is undefined, and Choice is given no current direction.
  const current = directions.find(([direction]) => RootState.circuits[`${fan.refName}${direction}`]?.state)
  return (
    <Choice
      label={fan.name}
      options={directions}
      current={current?.[0]}
      rests={direction => !ventFanSvc.canBlow(fan, direction)}
      choose={direction => ventFanSvc.fanDirection(fan, direction)}
    />
  )
}

/**
 * goesOn answers no once the timer is at 0. A timer that is not known yet becomes NaN, which is
 * not above 0, and so has the same effect.
 */
function Timer({ fan }: OfFan) {
  const { ventFanSvc } = useServices()
  return (
    <Stepper
      name={`${plain(fan.name)} Timer`}
      by={5}
      goesOn={() => Number(fan.timer) > 0}
      less={() => ventFanSvc.subtractFanTime(fan)}
      more={() => ventFanSvc.addFanTime(fan)}
    >
      <span>
        <span class="quiet">Time Left</span> {fan.timer} min
      </span>
    </Stepper>
  )
}
