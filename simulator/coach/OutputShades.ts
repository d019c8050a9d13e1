import type { Coach } from './Coach'
import type { Family } from './Family'
import type { Output } from './Output'

/** Percent per second: a shade takes 20 s from end to end. */
const SPEED = 5

interface Motor {
  name: string
  up: Output
  down: Output
  /** In percent: 100 is up. */
  height: number
}

/** Shades whose motors hang on two outputs of the main controller, one for each direction. The outputs tell what goes on. */
export class OutputShades implements Family {
  readonly address = 0x81
  readonly messages = []
  readonly motors: Motor[]

  constructor(readonly coach: Coach) {
    const ups = coach
      .circuits('dcDim')
      .filter(({ refName, type }) => type === 'shadeIndicator' && refName.endsWith('Up'))
    this.motors = ups.map(({ refName, name }) => ({
      name: name.replace(' up', ''),
      up: coach.lights.find(refName),
      down: coach.lights.find(refName.replace('Up', 'Down')),
      height: 100,
    }))
  }

  find(name: string): Motor {
    const motor = this.motors.find(motor => motor.name === name)
    if (!motor) throw new Error(`The coach has no such shade, but ${this.motors.map(({ name }) => name).join(', ')}`)
    return motor
  }

  live(seconds: number): void {
    for (const motor of this.motors) {
      const way = Number(motor.up.isOn) - Number(motor.down.isOn)
      const before = motor.height
      motor.height = Math.max(0, Math.min(100, motor.height + way * SPEED * seconds))
      if (motor.height !== before && motor.height % 100 === 0) this.coach.tell(`shades ${motor.name} ${motor.height}%`)
    }
  }
}
