import { HvacUtilities } from '../../../common/HvacUtilities'
import type { HvacSvc } from './hvacSvc'

export const temperatureUnits = {
  /** Goes over from Fahrenheit to Celsius or back, with everything that is shown until its device speaks again. */
  changeTempUnits(this: HvacSvc): void {
    const { choices, favoritesSvc, platform } = this.services
    choices.choose(this, { tempUnits: this.tempUnits === 'Celsius' ? 'Fahrenheit' : 'Celsius' })
    platform.storage.set('tempUnits', this.tempUnits)

    const zones = Object.values(this.climateZones)
    for (const zone of zones) convert(zone, ['temp', 'tempMin', 'tempMax'], this.tempUnits)
    convert(this.zoneTemp, Object.keys(this.zoneTemp), this.tempUnits)
    // Made from what the thermostats said, they don't drift. Those that mirror another zone come after it.
    for (const mirrors of [false, true]) {
      for (const zone of zones) if (Boolean(zone.mirrorTempZone) === mirrors) this.showSetPoints(zone)
    }
    for (const floor of Object.values(this.Hvac.floorHeat?.zones ?? {})) {
      convert(floor, ['ambient'], this.tempUnits)
      if (floor.tempCan) floor.temp = this.setPointIn(floor.tempCan, 'heat')
    }
    for (const favorite of Object.values(favoritesSvc.favorites.hvac)) {
      convert(favorite, ['mainSetPoint', 'secondarySetPoint'], this.tempUnits)
    }
    favoritesSvc.storeFavorite('Hvac favorites updated')
  },
}

/** A temperature that is not known, "--", stays so. */
function convert<Name extends string>(record: { [name in Name]?: number | string }, names: Name[], unit: string): void {
  for (const name of names) {
    if (!Number.isNaN(Number(record[name] ?? '--'))) record[name] = HvacUtilities.convertTemp(record[name], unit)
  }
}
