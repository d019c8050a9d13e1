import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { useServices } from '../useServices'

export function WizardHelp() {
  const { supportTelephone } = useServices().build
  return (
    <HelpOverlay title="Manual Floorplan Selection">
      <HelpTopic title="Operation">
        A coach says by itself which floor plan it has. Select one by hand only if what it says is wrong and keeps you
        from controlling its systems, never in addition to a correct coach ID.
      </HelpTopic>
      <HelpTopic title="Instructions">
        1. Enter the manufacturer code. The manual of the coach has it, or technical support gives it to you:{' '}
        {supportTelephone}.
        <br />
        2. Select your model.
        <br />
        3. Select your version.
        <br />
        4. Select your floor plan.
        <br />
        5. Confirm what you have selected.
        <br />
        6. Touch nothing until the app has updated the module. This may take a few minutes.
        <br />
        7. If the coach still has another floor plan then, switch its power off and on.
      </HelpTopic>
      <HelpTopic title="Reset">
        The app forgets the floor plan that was selected, and waits for what the coach itself says. This can take
        several minutes. Wait until the update bar has completed before you operate the systems of the coach.
      </HelpTopic>
    </HelpOverlay>
  )
}
