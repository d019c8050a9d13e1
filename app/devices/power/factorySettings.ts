import type { PowerSvc } from './powerSvc'

/** Of the automatic start. Times are in the units of its settings. */
const startDefaults = () => ({
  quietTimeStartValue: { value: '10:00 pm', hour: 22, minutes: 0 },
  quietTimeEndValue: { value: '9:30 am', hour: 9, minutes: 30 },
  voltBasedStartTime: 60,
  voltBasedStartVoltage: 11.7,
  voltBasedShutoffVoltage: 11.7,
  voltBasedShutoffTime: 120,
  voltBasedMinRunTime: 15,
  voltBasedMaxRunTime: 12,
  numberOfRetries: 5,
  timeBetweenRetries: 40,
})

export const factorySettings = {
  /**
   * Sets the power of the coach as it left the factory. No page offers that yet.
   *
   * What runs goes on. The automatic start is off afterwards: nobody has confirmed that the generator may start.
   */
  restoreDefaults(this: PowerSvc): void {
    const { acPower, ags, voltBasedStart, climateStart, quietTime } = this.power
    if (!acPower) return
    acPower.ags = { ...acPower.ags, ...startDefaults() }
    this.GENERIC_INDICATOR_COMMAND_NUM_RETRIES()
    this.GENERIC_INDICATOR_COMMAND_MAX_RUNTIME()
    this.GENERIC_INDICATOR_COMMAND_MIN_RUNTIME()
    this.GENERIC_INDICATOR_COMMAND_TIME_BETWEEN_RETRIES()
    this.GENERIC_INDICATOR_COMMAND_VOLTAGE_BASED_SHUTOFF_VOLTS()
    this.GENERIC_INDICATOR_COMMAND_VOLTAGE_BASED_START_VOLTS()
    this.GENERIC_INDICATOR_COMMAND_VOLTAGE_BASED_START_TIME()
    this.QUIET_TIME_START_TIME_COMMAND()
    this.QUIET_TIME_END_TIME_COMMAND()
    this.GENERIC_INDICATOR_COMMAND_VOLTAGE_BASED_SHUTOFF_TIME()
    if (ags) this.agsToggle()
    if (voltBasedStart) this.voltStartToggle()
    if (climateStart) this.climateStartToggle()
    if (!quietTime) this.quietTimeToggle()
    this.setSearchWatts('5')
    this.setLowBatteryCutOut('9.6')
    this.setAmpHours('1000')
    this.setBatteryType('Flooded')
    this.setvacDropOut('60')
    this.setShoreBreakerSize(30)
  },
}
