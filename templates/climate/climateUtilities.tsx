/*
 * Turns the configured climate utilities into keys for one room. ClimateUtilities filters, sorts
 * and groups them, and Utility draws each one and decides whether it is lit or rests. A touch goes
 * to hvacPaneCtrl, either as a swing fan toggle or as a circuit event.
 */
import { Fragment } from 'preact'
import { hide } from '../../app/core/filters'
import { type CircuitEvent, circuitTouch, gestures } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { ClimateUtility } from '../../app/devices/climate/utilityKeys'
import { holds } from '../../app/state/conditions'
import { pictureOf } from '../parts/circuitKey'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

interface OfRoom {
  room: string
}

/** The keys that a configuration adds to the climate, in up to three groups. */
export function ClimateUtilities({ room }: OfRoom) {
  const { dgnSvc, hvacSvc } = useServices()
  const { topMode, bottomMode } = hvacSvc.climateZones[room]
  const utilities = hide(Object.values(dgnSvc.hvacUtilities) as ClimateUtility[])
  // Sorts a copy, lowest priority first. A missing priority counts as 0, and equals keep their
  // configured order.
  const sorted = utilities.toSorted((one, other) => (one.priority ?? 0) - (other.priority ?? 0))
  const others = sorted.filter(({ isGree }) => !isGree)
  // The first group has no title and takes Gree utilities of this room or of no room at all.
  // Whatever is not marked "top" falls into the bottom group, also without a subType.
  const groups: [title: unknown, utilities: ClimateUtility[]][] = [
    [undefined, sorted.filter(utility => utility.isGree && [room, undefined].includes(utility.room))],
    [topMode, others.filter(({ subType }) => subType === 'top')],
    [bottomMode, others.filter(({ subType }) => subType !== 'top')],
  ]
  // The index can serve as key because the three groups never change places.
  return groups.map(
    ([title, utilities], i) =>
      utilities.length > 0 && (
        <Fragment key={i}>
          {Boolean(title) && <p class="quiet">{markup(title)}</p>}
          <div class="buttonArea">
            {utilities.map(utility => (
              <Utility key={utility.refName} utility={utility} room={room} />
            ))}
          </div>
        </Fragment>
      ),
  )
}

function Utility({ utility, room }: OfRoom & { utility: ClimateUtility }) {
  const services = useServices()
  const { hvacPaneCtrl, hvacSvc } = services
  const { disabledText, enabled, hvacUtilityImage, image, invisible, isGree, name, refName, state } = utility
  // An empty element keeps the place in the grid.
  if (invisible) return <span />
  const picture = pictureOf(hvacUtilityImage ? !hvacUtilityImage.hide && hvacUtilityImage.image : image)
  // A vent swings only while the fan behind it runs.
  const rests = () =>
    isGree ? hvacSvc.climateZones[room].indicators.fan.speed === 'Off' : !holds(services, refName, enabled)
  // A utility that is on but rests is not shown as lit.
  const isOn = state === true && !rests()
  // With both an on and an off, circuitTouch is given an empty object in place of the utility,
  // while press still passes on the whole utility.
  const changesOver = utility.on && utility.off
  const press = (event: CircuitEvent) => hvacPaneCtrl.hvacUtilitiesPressType(utility, event)
  const touches = isGree
    ? gestures({ touchEnd: () => hvacPaneCtrl.swingFanToggle(), isLocked: rests })
    : circuitTouch(changesOver ? {} : utility, press, { isLocked: rests })
  return (
    <button
      class={isOn ? 'bttn tile activeBttn' : 'bttn tile'}
      aria-pressed={isOn}
      aria-disabled={rests()}
      {...touches}
    >
      {picture && <Icon path={picture} />}
      <span>{markup((rests() && disabledText) || name)}</span>
    </button>
  )
}
