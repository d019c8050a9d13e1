import type { Coach } from './Coach'
import type { Family } from './Family'

/** A bolt takes so many seconds. */
const TIME = 0.3

interface Door {
  name: string
  isLocked: boolean
  /** Seconds that the bolt has run. */
  ran: number
}

/** Doors whose bolts hang on two outputs of the main controller: "entryDoorLock" and "entryDoorUnlock". */
export class Doors implements Family {
  readonly address = 0x81
  readonly all: Door[]

  constructor(readonly coach: Coach) {
    const names = coach.circuits('dcDim').flatMap(({ refName }) => refName.match(/^(\w+Door)Lock$/)?.[1] ?? [])
    this.all = names.map(name => ({ name, isLocked: false, ran: 0 }))
  }

  live(seconds: number): void {
    const { lights, tell } = this.coach
    for (const door of this.all) {
      const [locks, unlocks] = ['Lock', 'Unlock'].map(way => lights.find(door.name + way).isOn)
      const isMoving = locks !== unlocks && locks !== door.isLocked
      door.ran = isMoving ? door.ran + seconds : 0
      if (door.ran < TIME) continue
      door.isLocked = locks
      door.ran = 0
      tell(`${door.name} ${locks ? 'locked' : 'unlocked'}`)
    }
  }
}
