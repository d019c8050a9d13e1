/*
 * Brings the Fusion radio's volume zones and source commands in line with an option. setRadio goes
 * through the option's systems and hands "volume" and "source" to a helper; it passes over other
 * names and does nothing without a radio.
 */
import type { FusionRadio } from '../../../classes/Radios/FusionRadio'
import type { Services } from '../../services'
import { writeField } from '../fields'
import type { Report } from '../variables'
import { type SystemOption, systemsOf } from './SystemOption'

/** The zones whose volume can be set, by the value of the option. */
const zoneLists = ['1', '12', '123', '1234', '2', '23', '24', '234', '3', '13', '134', '34', '4', '14', '124']

/** Says which volumes and sources the Fusion radio offers. */
export function setRadio(services: Services, option: SystemOption, { data }: Report): void {
  const radio = services.radioSvc.fusion
  if (!radio) return
  for (const system of systemsOf(option)) {
    if (system === 'volume') {
      showVolumes(radio, option, data[2])
      // Has to follow showVolumes, which puts the new list in place.
      radio.setVolumeZones()
    }
    if (system === 'source') offerSources(radio, option, data[2] === 1)
  }
}

function showVolumes(radio: FusionRadio, { zone }: SystemOption, value: number): void {
  const shown = new Set(radio.shownVolumeZones)
  // Without a zone of its own, the option replaces the whole set: value 3 reads "1234" and gives
  // zone1 to zone4, and a value past the list leaves none.
  if (typeof zone !== 'string') {
    shown.clear()
    for (const number of zoneLists[value] ?? '') shown.add(`zone${number}`)
  } else if (value === 1) {
    shown.add(zone)
  } else {
    shown.delete(zone)
  }
  radio.shownVolumeZones = [...shown]
}

function offerSources(radio: FusionRadio, { source = [], sourceCommand = [] }: SystemOption, offered: boolean): void {
  // The two lists run in parallel: the name at position i gets the command at position i.
  for (const [i, name] of source.entries()) {
    if (offered) writeField(radio.commands, name, sourceCommand[i])
    else delete radio.commands[name]
  }
}
