/*
 * Draws the up and down keys of one shade or master and turns gestures on them into commands.
 * ShadeSides decides which sides exist and what they are called, Pair lays out one side, and Key
 * does the work. The shade is looked up by name in shadeSvc at each level, so only names and
 * captions are passed down. Key asks about locks both when it draws and while a finger is on it.
 */
import { type CircuitEvent, gestures } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { ShadeLabels, Side } from '../../app/devices/shades/Shade'
import { isLocked } from '../../app/devices/shades/shadeLocks'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

interface OfShade {
  /** In the table of the shades. */
  name: string
  /** What the owner calls it. */
  title: string
}

interface OneSide extends OfShade {
  side: Side
  caption: string
  hasUp: boolean
  isBlind?: boolean
}

/** The keys of a shade or master: a pair for each of its sides. */
export function ShadeSides({ name, title }: OfShade) {
  const { shadeSvc } = useServices()
  const { labels } = shadeSvc
  const shade = shadeSvc.shades[name]
  const isMaster = shadeSvc.isMaster(shade)
  const isBlind = labels.label?.[0] === 'shadeBlind'
  const hasUp = isMaster ? !shade.ignoreUpMaster : !shade.ignoreUp
  const [day, night] = isBlind ? blindCaptions(labels, isMaster) : ['Day', 'Night']
  const of = { name, title, hasUp }
  // Without a day circuit, or for a master under nightMasterOnly, one pair is enough. It drives
  // the night circuit but is called simply 'Shade' or 'Shades', as there is no other side to tell
  // it from.
  if (!shade.dayCircuit || (isMaster && labels.nightMasterOnly)) {
    return <Pair {...of} side="nightCircuit" caption={isMaster ? 'Shades' : 'Shade'} />
  }
  return (
    <>
      {!shade.hideDay && <Pair {...of} side="dayCircuit" caption={day} />}
      {Boolean(shade.nightCircuit) && !shade.hideNight && (
        <Pair {...of} side="nightCircuit" caption={night} hasUp={hasUp || isBlind} isBlind={isBlind} />
      )}
    </>
  )
}

/**
 * A master name that is given wins; otherwise it is formed from the single one. The pattern
 * swallows a final s before adding one, so 'Blind' and 'Blinds' both give 'Blinds'.
 */
function blindCaptions({ labelDisplayName = [], labelMasterDisplayName = [] }: ShadeLabels, isMaster: boolean) {
  const [blind = 'Blind'] = labelDisplayName
  const [blinds = blind.replace(/s?$/, 's')] = labelMasterDisplayName
  return isMaster ? ['Shades', blinds] : ['Shade', blind]
}

/**
 * Where there is no up key, an empty span holds its place, so that the caption and the down key
 * remain the second and third items of the row.
 */
function Pair({ hasUp, ...side }: OneSide) {
  return (
    <div class="keyPair">
      {hasUp ? <Key way="up" {...side} /> : <span />}
      <span class="shadeText">{markup(side.caption)}</span>
      <Key way="down" {...side} />
    </div>
  )
}

function Key({ way, name, title, caption, side, isBlind }: Omit<OneSide, 'hasUp'> & { way: 'up' | 'down' }) {
  const { RootState, shadeSvc } = useServices()
  const shade = shadeSvc.shades[name]
  // The two spellings build the names of fields and circuits: the up key of the day side reads
  // dayUpState of the shade, and its circuit is the shade's own name followed by 'Day'. The const
  // assertions keep the literal types, which lets the first be checked as a field.
  const [half, Half] = side === 'dayCircuit' ? (['day', 'Day'] as const) : (['night', 'Night'] as const)
  const Way = way === 'up' ? 'Up' : 'Down'
  const isMoving = shade[`${half}${Way}State`] === true
  const isFaulty = RootState.circuits[`${shade.shade}${Half}`]?.overCurrent === true
  const isMaster = shadeSvc.isMaster(shade)
  const isAnyLocked = () => shadeSvc.all.some(shade => isLocked(shadeSvc, shade, way))
  // The key of a master leaves locked shades alone. Only a lock that closes under the finger ends the touch on it.
  const wasAnyLocked = isAnyLocked()
  // A function, so that the gestures can ask again during a touch. If no shade was locked when the
  // key was drawn and one locks later, a master rests; if one was locked already, it goes on.
  const rests = () => (isMaster ? !wasAnyLocked && isAnyLocked() : isLocked(shadeSvc, shade, way))
  const text = isBlind && (way === 'up' ? shade.nightUpperText : shade.nightLowerText)
  const drive = (event: CircuitEvent) => () => {
    // Only the press of a single shade that is no blind is a toggle. Other events are sent as
    // messages, where both releases become 'stop': holding up sends 'up' with 'hold', and letting
    // go sends 'stop' with 'holdRelease'.
    if (event === 'press' && !isMaster && !isBlind) shadeSvc.shadeToggle(name, way, side, event)
    else shadeSvc.shadeCanMessages(name, event.endsWith('Release') ? 'stop' : way, side, event)
  }
  return (
    <button
      class={`bttn ${isFaulty ? 'flashit' : isMoving ? 'activeBttn' : 'shadeUpDn'}`}
      aria-label={`${title} ${caption} ${Way}`}
      aria-pressed={isMoving}
      aria-disabled={rests()}
      {...gestures({
        touch: drive('press'),
        touchEnd: drive('pressRelease'),
        hold: drive('hold'),
        holdEnd: drive('holdRelease'),
        isLocked: rests,
      })}
    >
      {text ? markup(text) : <Icon path={`img/frame/${rests() ? 'lock' : way}.svg`} />}
    </button>
  )
}
