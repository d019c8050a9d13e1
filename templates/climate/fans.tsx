/*
 * Draws the page of the vent fans. Fans selects and orders them, and Fan shows for each its rain
 * notice, its modes and one of two controls: a set point in auto mode, or the manual keys
 * otherwise. The set point belongs to a climate zone that is tied to the fan by name, so both
 * services take part.
 */
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { FanMode, VentFan } from '../../app/devices/climate/VentFan'
import { BoxHead } from '../parts/boxHead'
import { Choice } from '../parts/choice'
import { Icon } from '../parts/icon'
import { Notice } from '../parts/notice'
import { useServices } from '../useServices'
import { ClimateHeader } from './climateHeader'
import { SetPoint } from './dial'
import { VentFanKeys } from './ventFanKeys'

const ICON = 'img/vardane/fanWhite.svg'

interface OfFan {
  fan: VentFan
}

/** The vent fans, each in a box of its own; the first one also has the way to the other climate pages. */
export function Fans() {
  const { ventFanSvc } = useServices()
  const fans = ventFanSvc.getCurrentFans().filter(({ attribute, hide }) => attribute?.isValidFan && !hide)
  // Priorities of 2, none and 1 give the order none, 1, 2. With no valid fan, first is undefined
  // and the box still shows the header, so the other climate pages stay in reach.
  const [first, ...others] = fans.toSorted((one, other) => (one.priority ?? 0) - (other.priority ?? 0))
  return (
    <div class="contentArea">
      <section class="contentBox">
        <ClimateHeader icon={ICON} title="Fans" current="fans" />
        {first && <Fan fan={first} />}
      </section>
      {others.map(fan => (
        <section key={fan.refName} class="contentBox">
          <Fan fan={fan} />
        </section>
      ))}
    </div>
  )
}

function Fan({ fan }: OfFan) {
  return (
    <>
      <BoxHead title={markup(fan.name)}>
        <Rain fan={fan} />
      </BoxHead>
      {fan.attribute?.hasFanModes && <Modes fan={fan} />}
      {fan.fanModes?.currentMode === 'auto' ? <Thermostat fan={fan} /> : <VentFanKeys fan={fan} />}
    </>
  )
}

/** What the rain sensor of a fan says. */
function Rain({ fan }: OfFan) {
  // The text is a key as well: touching it calls rainSensorAlert for this fan.
  const { ventFanSvc } = useServices()
  if (!fan.rainText) return null
  return (
    <button class="jumpToPage warning" {...touch(() => ventFanSvc.rainSensorAlert(fan))}>
      {fan.rainText}
    </button>
  )
}

function Modes({ fan }: OfFan) {
  const { ventFanSvc } = useServices()
  const { manual, auto, currentMode } = fan.fanModes ?? {}
  // Manual is always offered, also while the fan has no fanModes yet.
  const modes: [FanMode, string][] = [['manual', manual?.name ?? 'Manual']]
  // A disabled auto is left out of the choice, and the notice below can tell why if there is a
  // text for it.
  if (!auto?.disabled) modes.push(['auto', auto?.name ?? 'Auto'])
  return (
    <>
      <Choice label={fan.name} options={modes} current={currentMode} choose={mode => ventFanSvc.fanMode(fan, mode)} />
      {auto?.disableText && <Notice isShown={auto.disabled === true}>{markup(auto.disableText)}</Notice>}
    </>
  )
}

/** A fan that runs by itself is a climate zone too. */
function Thermostat({ fan }: OfFan) {
  const { hvacSvc, ventFanSvc } = useServices()
  // The zone is found by the refName with "Fan" appended: "bath" would lead to "bathFan". Without
  // such a zone the set point is left out, but temperature and speed remain, as they come from
  // ventFanSvc.
  const room = `${fan.refName}Fan`
  const zone = hvacSvc.climateZones[room]
  const speed = ventFanSvc.speedOf(fan)
  return (
    <div class="dial">
      {zone && <SetPoint room={room} value={zone.statuses.tempSetPoint} isBig />}
      <p class="statusArea">
        <span>Inside {ventFanSvc.temperatureOf(fan)}°</span>
        {speed && (
          <span>
            <Icon path={ICON} /> {speed}
          </span>
        )}
      </p>
    </div>
  )
}
