import type { ComponentChildren } from 'preact'
import { markup } from '../../app/core/markup'
import { TRUCK_PLUG_MESSAGE } from '../../app/devices/exterior/interlocks'
import type { MachineryKind } from '../../app/devices/exterior/operationMessages'
import type { Services } from '../../app/services'
import { Notice } from '../parts/notice'
import { useServices } from '../useServices'

type Line = [text: string, isShown: boolean]

/** The lines of a coach whose configuration has none of its own: for ignition and park brake. */
const usualLines: { [kind in MachineryKind]?: [ignition: string, parkBrake: string] } = {
  slide: ['Ignition must be OFF to operate', 'Park Brake must be set to operate.'],
  machine: ['Ignition must be OFF to operate', 'Park Brake must be set to operate.'],
  awning: ['Ignition must be OFF to operate.', 'Park Brake must be set to extend.'],
}

/**
 * What machinery of a kind waits for, above its keys.
 *
 * Every line has its place also while it is not shown: one that comes must not push a key under a finger.
 */
export function InterlockNotice({ kind, children }: { kind: MachineryKind; children?: ComponentChildren }) {
  const services = useServices()
  const lines = services.exteriorSvc.hasConfigWarningMessages ? configured(services, kind) : usual(services, kind)
  return (
    <Notice>
      {children}
      {lines.map(([text, isShown], i) => (
        <p key={i} class={isShown ? 'exteriorWarnings' : 'unseen'}>
          {markup(text)}
        </p>
      ))}
    </Notice>
  )
}

function configured({ RootState, exteriorSvc }: Services, kind: MachineryKind): Line[] {
  const entry = exteriorSvc[`${kind}Obj`]
  const isMet = exteriorSvc.conditionMet(entry)
  const lines: Line[] = [[exteriorSvc[`${kind}Message`], !isMet || entry?.alwaysShow === true]]
  const plug = RootState.circuits.truckPlugStatus
  const { truckPlugMessage } = exteriorSvc
  if (plug && kind !== 'lift') {
    lines.push([truckPlugMessage ?? TRUCK_PLUG_MESSAGE, plug.state === true && truckPlugMessage !== undefined])
  }
  return lines
}

function usual({ RootState }: Services, kind: MachineryKind): Line[] {
  const { dependentIgnitionWarning, dependentParkingWarning, ignitionSwitchStatus, parkBrakeStatus } = RootState
  const lines: Line[] = []
  const [ignition, parkBrake] = usualLines[kind] ?? []
  if (ignition && dependentIgnitionWarning) lines.push([ignition, ignitionSwitchStatus])
  if (parkBrake && dependentParkingWarning) lines.push([parkBrake, Boolean(parkBrakeStatus)])
  return lines
}
