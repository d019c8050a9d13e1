/*
 * Leads the owner from the maker's code through model, version and floor plan to a confirmation.
 * The controller holds the state: choice is what has been answered, step is what is asked next,
 * and an empty step means that only the confirmation is left. The parts here draw that state and
 * report input through validateManufacturer, choose and back, after which the next render shows
 * the new step. Confirming and resetting both pass through a separate warning screen.
 */
import { touch } from '../../app/core/gestures'
import { Icon } from '../parts/icon'
import { KeyedField } from '../parts/keyedField'
import { Readings } from '../parts/readings'
import { Refusal } from '../parts/refusal'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

/** What is asked for after the maker's code. */
const questions = {
  model: 'Please select your model',
  version: 'Please select your version',
  floorPlan: 'Please select your floor plan',
}

/** The owner says which coach this is, one thing after the other. */
export function Wizard() {
  const { manualFloorplanSelectionCtrl: wizard, navCtrl } = useServices()
  // step selects exactly one part: 'make' the code entry, any other name the options, none the
  // confirmation. Answers not yet given are falsy entries among the readings. Back is missing at
  // 'make', the first step, where AccessCode has its own way out.
  const { choice, step } = wizard
  return (
    <SettingsPage
      icon="img/connection/module.svg"
      title="Select Floor Plan"
      end={
        <button class="iconKey jumpToPage" aria-label="Help" {...touch(() => navCtrl.toggleHelp())}>
          <Icon path="img/frame/help.svg" />
        </button>
      }
    >
      {!step && <p>Please confirm the selected floor plan</p>}
      <Readings
        of={[
          choice.make && ['Make:', choice.make],
          choice.model && ['Model:', choice.model],
          choice.version && ['Version:', `V${choice.version}`],
          choice.floorPlan && ['Floor Plan:', choice.floorPlan],
        ]}
      />
      {step === 'make' && <AccessCode />}
      {step && step !== 'make' && <Options question={questions[step]} prefix={step === 'version' ? 'V' : ''} />}
      {!step && <Confirmation />}
      {step !== 'make' && (
        <button class="bttn" {...touch(() => wizard.back())}>
          Back
        </button>
      )}
    </SettingsPage>
  )
}

/**
 * The keys for testing all configurations appear only in configBuildMode.
 */
function AccessCode() {
  const { RootState, configLoaderSvc, manualFloorplanSelectionCtrl: wizard, platform } = useServices()
  // Written to the controller at each change, which is why validateManufacturer needs no argument.
  const setCode = (code: string) => {
    wizard.manufacturerCode = code
  }
  const enter = () => {
    wizard.validateManufacturer()
    platform.page.hideKeyboard()
  }
  // testAllConfigs is set before the screen changes, so that 'configTester' opens with it in
  // place.
  const showLastResults = () => {
    configLoaderSvc.testAllConfigs = true
    RootState.changeScreen('configTester', 'footer')
  }
  // Nothing is reset yet. The same warning screen serves reset and confirm, so wizard.warning has
  // to say which one is meant before the screen opens.
  const ask = () => {
    wizard.warning = 'reset'
    RootState.changeScreen('manualFloorplanSelectionWarning', 'footer')
  }
  return (
    <>
      <p>Please enter the Manufacturer Code</p>
      <Refusal>{wizard.isCodeUnknown && 'Manufacturer code not recognized'}</Refusal>
      <KeyedField
        label="Manufacturer Code"
        placeholder="000000"
        inputMode="numeric"
        value={wizard.manufacturerCode}
        change={setCode}
        verb="Enter"
        take={enter}
      />
      {RootState.configBuildMode && (
        <div class="keyRow">
          <button class="bttn" {...touch(() => wizard.testAll())}>
            Test all
          </button>
          <button class="bttn" {...touch(showLastResults)}>
            See last test all results
          </button>
        </div>
      )}
      <button class="bttn" {...touch(() => RootState.changeScreen('advSettings', 'footer'))}>
        Back to Advanced Settings
      </button>
      <button class="bttn apartKey" {...touch(ask)}>
        Reset
      </button>
    </>
  )
}

/**
 * The prefix is for the eye only: with 'V' an option '2' reads V2, but choose gets '2', and the
 * readings put the V back in front. The names also serve as keys, so they must differ within a
 * step.
 */
function Options({ question, prefix }: { question: string; prefix: string }) {
  const { manualFloorplanSelectionCtrl: wizard } = useServices()
  const { options } = wizard
  return (
    <>
      <p>{options.length > 0 ? question : 'No models available for this manufacturer.'}</p>
      <div class="buttonArea">
        {options.map(name => (
          <button key={name} class="bttn" {...touch(() => wizard.choose(name))}>
            {prefix}
            {name}
          </button>
        ))}
      </div>
    </>
  )
}

function Confirmation() {
  const { RootState, manualFloorplanSelectionCtrl: wizard } = useServices()
  // The counterpart of ask in AccessCode, with 'confirm' as the matter. The choice isn't made
  // final here.
  const ask = () => {
    wizard.warning = 'confirm'
    RootState.changeScreen('manualFloorplanSelectionWarning', 'footer')
  }
  // The test key, shown only in configBuildMode, calls finalizeData with 'test' directly and skips
  // the warning screen.
  return (
    <>
      <button class="bttn activeBttn" {...touch(ask)}>
        Confirm
      </button>
      {RootState.configBuildMode && (
        <button class="bttn" {...touch(() => wizard.finalizeData('test'))}>
          Test Floor Plan
        </button>
      )}
    </>
  )
}
