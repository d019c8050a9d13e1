/*
 * Works out from the hours left which service the Onan generator needs, as a colour and as a text,
 * and starts an item's count again after the service. Colour and text use the same two tests in
 * the same order, so they agree.
 */
import type { PowerCtrl } from './powerCtrl'

interface MaintenanceItem {
  name: string
  /** In hours of running. */
  maxHours: number
  hoursLeft: number
  /** With so many hours left it is due soon, or due. */
  cautionValue: number
  warningValue: number
}

/**
 * Gives a new list at each call, because a reset changes its items in place.
 */
export const usualMaintenance = (): MaintenanceItem[] => [
  { name: 'Oil Change', maxHours: 150, hoursLeft: 20, cautionValue: 20, warningValue: 0 },
  { name: 'Air Filter', maxHours: 150, hoursLeft: 35, cautionValue: 20, warningValue: 0 },
  { name: 'Spark Plug', maxHours: 450, hoursLeft: 0, cautionValue: 20, warningValue: 0 },
  { name: 'Fuel Filter', maxHours: 450, hoursLeft: 250, cautionValue: 20, warningValue: 0 },
  { name: 'Valve Lash', maxHours: 450, hoursLeft: 100, cautionValue: 20, warningValue: 0 },
]

const isDue = ({ hoursLeft, warningValue }: MaintenanceItem) => hoursLeft <= warningValue
const isDueSoon = ({ hoursLeft, cautionValue }: MaintenanceItem) => hoursLeft <= cautionValue

/** What the Onan generator needs, and when. */
export const generatorMaintenance = {
  resetMaintenanceTime(this: PowerCtrl, index: number): void {
    const item = this.onanRvMaintenanceList[index]
    item.hoursLeft = item.maxHours
  },

  /** The class of its colour. */
  onanMaintenanceColor(this: PowerCtrl): 'warning' | 'caution' | 'good' {
    const items = this.onanRvMaintenanceList
    // What is due goes first, since it passes the other test too. In the usual list Spark Plug has
    // 0 hours left, hence "warning"; once that is reset to 450, Oil Change with 20 makes it
    // "caution".
    return items.some(isDue) ? 'warning' : items.some(isDueSoon) ? 'caution' : 'good'
  },

  onanMaintenanceText(this: PowerCtrl): string {
    const due = this.onanRvMaintenanceList.find(isDue)
    if (due) return `Service Required - ${due.name}`
    const next = this.onanRvMaintenanceList.find(isDueSoon)
    return next ? `${next.hoursLeft}h - ${next.name}` : 'No Maintenance Required'
  },
}
