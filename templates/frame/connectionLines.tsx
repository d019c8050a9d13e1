/*
 * Draws the lines that tell which parts of the connection are open. Each line reads its own flags
 * from the services and hands an answer to `StatusLine`, which adds the coloured dot and spreads
 * the caller's touches on the row. `textOf` turns the answer into both the dot's class and the
 * wording, so the two agree.
 */
import type { ComponentChildren } from 'preact'
import type { Touches } from '../../app/core/gestures'
import { useServices } from '../useServices'

/** An answer that is null before it is known. */
type Answer = boolean | null

interface Status extends Partial<Touches> {
  label: string
  answer: Answer
  children: ComponentChildren
}

/** One part of the way to the module, and whether it is open. */
export function StatusLine({ label, answer, children, ...touches }: Status) {
  return (
    <div class="row" {...touches}>
      <i class={`dot ${textOf(answer, 'good', 'warning')}`} />
      {label}
      <span>{children}</span>
    </div>
  )
}

export function InternetLine(touches: Partial<Touches>) {
  const { internetConnection } = useServices().backendSvc
  return (
    <StatusLine label="My Device's Internet Connection:" answer={internetConnection} {...touches}>
      {textOf(internetConnection, 'Passed', 'Failed')}
    </StatusLine>
  )
}

export function PhoneLine(touches: Partial<Touches>) {
  const { RootState, webSocketSvc } = useServices()
  // A block by a firmware update counts as not connected even while the server connection stands,
  // and it replaces the bare "No" with the reason.
  const isBlocked = webSocketSvc.connectionBlockedDueToFWUpdate
  const isAtCloud = RootState.vardaneServerConnection && !isBlocked
  return (
    <StatusLine label="My Device Connected to Halvorn Cloud:" answer={isAtCloud} {...touches}>
      {textOf(isAtCloud, 'Yes', isBlocked ? 'No, Firmware Update in Process' : 'No')}
    </StatusLine>
  )
}

export function CloudServiceLine({ children }: { children?: ComponentChildren }) {
  const { serverConnection } = useServices().backendSvc
  return (
    <StatusLine label="Halvorn Cloud Service:" answer={serverConnection}>
      {textOf(serverConnection, 'Online', 'Offline', 'Unknown')}
      {children}
    </StatusLine>
  )
}

export function ModuleLine(touches: Partial<Touches>) {
  const { RootState, backendSvc, bleSocketSvc } = useServices()
  // Anything but `true` becomes `false`, so an answer that is still `null` reads "No" here,
  // whereas the cloud service line shows "Unknown" for it.
  const isAtCloud = backendSvc.moduleConnection === true
  const name = bleSocketSvc.BLEName ?? RootState.moduleName
  return (
    <StatusLine label={`${name} Connected to Halvorn Cloud:`} answer={isAtCloud} {...touches}>
      {textOf(isAtCloud, 'Yes', 'No')}
    </StatusLine>
  )
}

/**
 * `null` has to be tested first, because it is falsy and would otherwise read as a no. With
 * `null`, the words Online, Offline and Unknown give "Unknown", while a dot gets no extra class
 * because its call names no fourth word.
 */
function textOf(answer: Answer, yes: string, no: string, unknown = ''): string {
  return answer === null ? unknown : answer ? yes : no
}
