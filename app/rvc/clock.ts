import type { CanData } from '../../common/can'

interface TimeOfDay {
  hours?: number
  min?: number
}

/** Times of day, as schedules have them. */
export const clock = {
  /** The time of day in a configuration variable, which counts minutes in its bytes 2 and 3. */
  hexIntoTime(data: CanData): Required<TimeOfDay> {
    const [, , low, high] = data
    // The high byte counts 255 minutes when it is 1, and 256 each from 2 on.
    const minutes = 255 * high + low + (high >= 2 ? high : 0)
    const hours = Math.floor(minutes / 60)
    return { hours: hours > 24 ? hours % 24 : hours, min: minutes % 60 }
  },

  /** "5:00 AM". With a step the time itself is rounded to a multiple of so many minutes. */
  formatTimeToTwelveHours(time: TimeOfDay, step = 1): string {
    if (time.hours === undefined || time.min === undefined) return ''
    if (step > 1) {
      const min = Math.round(time.min / step) * step
      time.hours += min >= 60 ? 1 : 0
      time.min = min % 60
    }
    const hours = time.hours % 24
    return `${hours % 12 || 12}:${String(time.min).padStart(2, '0')} ${hours < 12 ? 'AM' : 'PM'}`
  },
}
