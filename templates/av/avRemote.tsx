/*
 * Draws the remote of the zone as one page at a time, below the activities that can be chosen. The
 * controller says which pages the device offers, RootState keeps the page last chosen, and the two
 * are reconciled at each drawing. Without remoteIR only the activities and any page keys remain.
 */
import type { FunctionComponent } from 'preact'
import { touch } from '../../app/core/gestures'
import type { RemotePage } from '../../app/devices/av/av_qvCtrl'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { Activities } from './activities'
import { ArrowKeys } from './arrowKeys'
import { MenuKeys } from './menuKeys'
import { NumPad } from './numPad'
import { useRemote } from './remoteKey'
import { TransportButtons } from './transportButtons'

/**
 * The order of these entries is the order of the page keys on the screen.
 */
const pages: Record<RemotePage, { icon: string; label: string; content: FunctionComponent }> = {
  leftControl: { icon: 'av/play', label: 'Playback', content: TransportButtons },
  centerControl: { icon: 'av/remote', label: 'Arrows', content: ArrowKeys },
  centerRightControl: { icon: 'av/menu', label: 'More keys', content: MenuKeys },
  rightControl: { icon: 'av/numbers', label: 'Numbers', content: NumPad },
}

/** The remote of a zone: what it can watch or hear, and the keys of what it does. */
export function AvRemote() {
  const { RootState, av_qvCtrl } = useServices()
  const { remoteIR } = useRemote()
  // With rightControl chosen but only leftControl offered, leftControl is shown. If nothing is
  // offered, centerControl is drawn without page keys. The stored choice is not overwritten here.
  const offered = av_qvCtrl.remotePages()
  const chosen = RootState.avNavigationButtons
  // The device before may have had other pages.
  const current = offered.includes(chosen) ? chosen : (offered[0] ?? 'centerControl')
  const Content = pages[current].content
  return (
    <>
      <Activities />
      {offered.length > 0 && <RemoteNavigation offered={offered} current={current} />}
      {remoteIR?.displayText && <p class="quiet">{remoteIR.displayText}</p>}
      {remoteIR && <Content />}
    </>
  )
}

/** The way to the other pages that the device has. */
function RemoteNavigation({ offered, current }: { offered: RemotePage[]; current: RemotePage }) {
  const { av_qvCtrl } = useServices()
  // Filters the keys of pages instead of using offered as it stands, so the page keys keep their
  // places whatever order the controller gives.
  const shown = (Object.keys(pages) as RemotePage[]).filter(page => offered.includes(page))
  return (
    <div class="segments">
      {shown.map(page => (
        <button
          key={page}
          class={page === current ? 'bttn activeBttn' : 'bttn'}
          aria-label={pages[page].label}
          aria-pressed={page === current}
          {...touch(() => av_qvCtrl.switchControl(page))}
        >
          <Icon path={`img/${pages[page].icon}.svg`} />
        </button>
      ))}
    </div>
  )
}
