/*
 * Draws the remote of the Rero system and its page of inputs. The open page is held in reroSvc,
 * and both boxes follow it: the remote fills the first box and puts the number and media keys in
 * the second, while the inputs use the second alone. The keys come from the controls in the
 * configuration, and each touch ends in the handler from useSend, which passes the command of the
 * control to dgnSvc.canHandler.
 */
import { repeat, touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { ReroControl, ReroControls } from '../../classes/Radios/ReroRadio'
import { BoxHead } from '../parts/boxHead'
import { Choice } from '../parts/choice'
import { DPad } from '../parts/dPad'
import { useServices } from '../useServices'
import { MediaKey } from './player'

/** In ms: how often an arrow sends its command while it is held. */
const ARROW_INTERVAL = 250

/** The keys that play: their names in the configuration, and their pictures. */
const transport = [
  [
    { key: 'previousTrack', icon: 'av/skipBack', name: 'Previous track' },
    { key: 'rScan', icon: 'av/rewind', name: 'Rewind' },
    { key: 'fScan', icon: 'av/fastForward', name: 'Fast forward' },
    { key: 'nextTrack', icon: 'av/skipForward', name: 'Next track' },
  ],
  [
    { key: 'stop', icon: 'av/stop', name: 'Stop' },
    { key: 'pause', icon: 'av/pause', name: 'Pause' },
    { key: 'play', icon: 'av/play', name: 'Play' },
  ],
]

/** The remote of a Rero AV system, and its inputs. There are two boxes on either page, so that its keys stay where they are. */
export function Rero() {
  const { backendSvc, reroSvc } = useServices()
  const { currentReroPage, numPadControls, mediaControls } = reroSvc
  // Any page other than 'remote' counts as the inputs.
  const isRemote = currentReroPage === 'remote'
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon={`img/${backendSvc.icons.rero}`} title="Rero Radio" />
        <Choice
          options={[
            ['remote', 'REMOTE'],
            ['inputs', 'INPUTS'],
          ]}
          current={currentReroPage}
          choose={page => reroSvc.changePage(page)}
        />
        {isRemote && <Remote />}
      </section>
      <section class="contentBox">
        {isRemote ? (
          <>
            <Keys of={numPadControls} />
            <Keys of={mediaControls} />
          </>
        ) : (
          <Inputs />
        )}
      </section>
    </div>
  )
}

/** Sends what the configuration has for a key. */
function useSend() {
  // This calls a hook, so useSend must itself be called at the top of a component and not inside a
  // handler or a loop.
  const { dgnSvc } = useServices()
  // Works in two steps: the first call binds the control while drawing, the second runs at the
  // touch and reads the command only then. A missing control passes undefined on instead of
  // throwing.
  return (control: ReroControl | undefined) => () => dgnSvc.canHandler(control?.command)
}

/**
 * Leaves out each key whose control is missing. The arrows and OK are looked up in dPadCommands,
 * but the transport keys in dPadControls, so a new key has to be sought in the right one.
 */
function Remote() {
  const { powerControls, volumeControls, dPadCommands, dPadControls } = useServices().reroSvc
  const send = useSend()
  // Each of the three may be missing, but volumeControls itself must be there, or this line
  // throws.
  const { mute, up, down } = volumeControls
  // Gives the touches of an arrow, or the missing command itself when there is none. A held arrow
  // repeats every 250 ms, four times a second; 'up' is given 1000 and so repeats once a second.
  const arrow = (name: string, holdInterval = ARROW_INTERVAL) =>
    dPadCommands[name] && repeat(send(dPadCommands[name]), { holdInterval })
  return (
    <>
      <div class="keyRow">
        {mute && <MediaKey icon="av/mute" name="Mute" {...touch(send(mute))} />}
        {powerControls.on && <MediaKey icon="vardane/power" name="Power" {...touch(send(powerControls.on))} />}
      </div>
      <div class="keyPair">
        {down && <VolumeKey name="Quieter" control={down} />}
        <span>Volume</span>
        {up && <VolumeKey name="Louder" control={up} />}
      </div>
      <DPad
        up={arrow('up', 1000)}
        left={arrow('left')}
        right={arrow('right')}
        down={arrow('down')}
        ok={dPadCommands.ok && touch(send(dPadCommands.ok))}
      />
      {transport.map(row => (
        <div key={row[0].key} class="keyRow">
          {row.map(
            ({ key, ...look }) =>
              dPadControls[key] && <MediaKey key={key} {...look} {...touch(send(dPadControls[key]))} />,
          )}
        </div>
      ))}
    </>
  )
}

/**
 * Shows the configured title but is read out by its name, since the aria-label replaces the text.
 * It passes no interval, so it repeats at the pace that repeat has by itself and not at
 * ARROW_INTERVAL.
 */
function VolumeKey({ name, control }: { name: string; control: ReroControl }) {
  const send = useSend()
  return (
    <button class="bttn" aria-label={name} {...repeat(send(control))}>
      {markup(control.title)}
    </button>
  )
}

/** A key for each control that is shown. */
function Keys({ of }: { of: ReroControls }) {
  const send = useSend()
  return (
    <div class="buttonArea digits">
      {Object.entries(of).map(
        ([key, control]) =>
          !control?.hide && (
            <button key={key} class="bttn" {...touch(send(control))}>
              {markup(control?.title)}
            </button>
          ),
      )}
    </div>
  )
}

function Inputs() {
  const { reroSvc } = useServices()
  const send = useSend()
  // Reports the title to the service before the command goes out. The last pair of parentheses is
  // needed: send(input) only builds the handler, and without them nothing would be sent.
  const choose = (input: ReroControl) => {
    reroSvc.buttonPressed(input.title)
    send(input)()
  }
  return (
    <div class="buttonArea">
      {Object.entries(reroSvc.inputControls).map(
        ([key, input]) =>
          input &&
          !input.hide && (
            <button
              key={key}
              class={input.state ? 'bttn activeBttn' : 'bttn'}
              aria-pressed={input.state === true}
              {...touch(() => choose(input))}
            >
              {markup(input.title)}
            </button>
          ),
      )}
    </div>
  )
}
