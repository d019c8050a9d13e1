/*
 * Lets a technician switch single outputs of the Aqua-Hot heater, after a warning that must be
 * accepted. TestWarning sets the page to 'test', which brings up AquaHotTest; there
 * RootState.currentAhTestPage picks one group from the table of outputs. A touch sends a toggle
 * command, while the look of a tile follows the reading in waterHeaterStatus and not the touch.
 * The helper that numbers outputs also builds rows for the diagnostics page.
 */
import { touch } from '../../app/core/gestures'
import { Choice } from '../parts/choice'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'

/** An output of the heater: the reading that tells what it does, and the command that switches it over. */
type Output = [title: string, reading: string, command: string]

/** Several of a kind: "PUMP 1", "PUMP 2" ... */
export const numbered = (count: number, title: string, reading: string, command: string) =>
  Array.from({ length: count }, (_, i): Output => [`${title} ${i + 1}`, `${reading}${i + 1}`, `${command}${i + 1}`])

/**
 * Keyed by currentAhTestPage, with the same three keys as the tabs below. For example, numbered(2,
 * 'BOOST', ...) gives "BOOST 1" with outputStatusBoostPump1 and testBoostPump1, then the same for
 * 2.
 */
const tests: Record<string, { outputs: Output[]; note: string }> = {
  heat: {
    outputs: [
      ['ELECTRIC LOW', 'outputStatusElectricLow', 'testElectricLow'],
      ['ELECTRIC HIGH', 'outputStatusElectricHigh', 'testElectricHigh'],
      ['BURNER', 'outputStatusDiesel', 'testBurner'],
      ['BURNER INDICATOR', 'outputStatusBurnerIndicator', 'testBurnerStatus'],
    ],
    note: 'Note: Test will bypass control thermostat for 5 minutes maximum. Heaters will attempt to operate during test. Toggle OFF to abort.',
  },
  pumps: {
    outputs: [
      ...numbered(4, 'PUMP', 'outputStatusPump', 'testPump'),
      ...numbered(2, 'BOOST', 'outputStatusBoostPump', 'testBoostPump'),
    ],
    note: 'Note: Press pump to toggle output.',
  },
  fans: {
    outputs: numbered(5, 'FAN ZONE', 'outputStatusZoneFan', 'testFan'),
    note: 'Note: Press fan to toggle output.',
  },
}

/** Switches single outputs of the heater, which is in its test mode meanwhile. */
export function AquaHotTest() {
  const { RootState, aquaHotSvc, powerSvc } = useServices()
  const { outputs, note } = tests[RootState.currentAhTestPage]
  // With a single electric element the ELECTRIC HIGH tile is left out, and ELECTRIC LOW is
  // labelled just ELECTRIC. Both tests go by the title, so renaming a title in the table means
  // changing them too.
  const hasOneElement = !powerSvc.electricHighLow()
  const isShown = ([title, , command]: Output) =>
    !aquaHotSvc.hides(command) && !(hasOneElement && title === 'ELECTRIC HIGH')
  return (
    <>
      <Choice
        options={[
          ['heat', 'HEAT'],
          ['pumps', 'PUMPS'],
          ['fans', 'FANS'],
        ]}
        current={RootState.currentAhTestPage}
        choose={page => {
          RootState.currentAhTestPage = page
        }}
      />
      <div class="buttonArea">
        {outputs.filter(isShown).map(([title, reading, command]) => {
          // An output without a reading shows '--' and counts as not pressed; only the exact text
          // 'ON' lights the tile.
          const state = aquaHotSvc.waterHeaterStatus.waterHeater1[reading] ?? '--'
          return (
            <button
              key={command}
              class={state === 'ON' ? 'bttn tile activeBttn' : 'bttn tile'}
              aria-pressed={state === 'ON'}
              {...touch(() => aquaHotSvc.aquaHotCommand(command, 'toggle'))}
            >
              <span>{hasOneElement && title === 'ELECTRIC LOW' ? 'ELECTRIC' : title}</span>
              <b>{state}</b>
            </button>
          )
        })}
      </div>
      <p class="quiet">{note}</p>
    </>
  )
}

/** Asks before the heater goes into its test mode. */
export function TestWarning() {
  const { RootState, aquaHotSvc } = useServices()
  // Sets the group back to 'heat', so the test opens there whichever group was shown last.
  const start = () => {
    aquaHotSvc.setCurrentAqhPage('test')
    RootState.currentAhTestPage = 'heat'
  }
  return (
    <PopUp title="Warning">
      <p>
        Enabling test mode will allow direct control of the outputs on the reporter for testing and diagnostic purposes
        only. All safety inputs to the reporter will be temporarily bypassed. Testing should only be done by a trained
        technician.
      </p>
      <div class="keyRow">
        <button class="bttn" {...touch(() => aquaHotSvc.setCurrentAqhPage('home'))}>
          Cancel
        </button>
        <button class="bttn" {...touch(start)}>
          Next
        </button>
      </div>
    </PopUp>
  )
}
