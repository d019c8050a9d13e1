import config from '../../../app/json/config.json'
import { aCoach, type ConfigPart } from '../../coach'

const { Hvac, heatPump, hvacButtons, thermostats } = config as unknown as ConfigPart

/** The rooms front, mid and rear of the usual configuration; `changes` are laid over them, room by room. */
export function aClimate(changes: Record<string, object> = {}, document: ConfigPart = {}, stored = {}) {
  const zones = structuredClone(Hvac) as Record<string, object>
  for (const [room, change] of Object.entries(changes)) zones[room] = { ...zones[room], ...change }
  const coach = aCoach(
    { views: { hvac: true }, heatPump, hvacButtons, thermostats, Hvac: zones, ...document },
    { stored },
  )
  return Object.assign(coach, {
    /** What a thermostat says; its set points are in degrees Fahrenheit. */
    thermostat(instance: number, operation: number, fanSpeed = 0, cool?: number, heat?: number) {
      coach.receive('1FFE2', [instance, operation, fanSpeed, ...onBus(heat), ...onBus(cool)])
    },
  })
}

export type ClimateCoach = ReturnType<typeof aClimate>

/** Counts 1/32 °C from -273 °C, low byte first. */
export function onBus(fahrenheit?: number): number[] {
  if (fahrenheit === undefined) return [0xff, 0xff]
  const count = Math.ceil(((fahrenheit - 32) / 1.8 + 273) * 32)
  return [count & 0xff, count >> 8]
}
