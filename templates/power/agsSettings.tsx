/*
 * Builds one box from acPower: the switch row of Ags above a reading of the generator's state and
 * its run time.
 */
import { BoxHead } from '../parts/boxHead'
import { JumpToPage } from '../parts/jumpToPage'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { Ags } from './ags'

/** The automatic start of the generator, and what that does now. */
export function AgsSettings() {
  const { acPower } = useServices().powerSvc.power
  // Without acPower or its ags the defaults stand, so the title reads "AGS Power Settings" and the
  // hours "-- hrs".
  const { genRunTimeHours = '--', name = 'AGS' } = acPower?.ags ?? {}
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon="img/vardane/agsIcon.svg" title={`${name} Power Settings`}>
          <JumpToPage to="acSettings">AC Settings</JumpToPage>
        </BoxHead>
        <Ags />
        <Readings of={[[`Gen ${acPower?.genText ?? ''}`, `${genRunTimeHours} hrs`]]} />
      </section>
    </div>
  )
}
