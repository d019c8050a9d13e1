import type { ComponentChildren } from 'preact'
import { LevelBar } from './levelBar'

type Gauge = [name: string, reading: ComponentChildren, unit?: string, level?: { percent: number; color: string }]

/**
 * Readings that matter, up to three to a line, each over its name: `<Gauges of={[['House', '13.2', 'V'], hasCharge && ['Charge', 84, '%']]} />`.
 * One that may be good or bad has a bar, `{ percent: 84, color: 'good' }`.
 */
export function Gauges({ of }: { of: (Gauge | false | '' | undefined)[] }) {
  return (
    <div class="gauges">
      {of.map(
        gauge =>
          gauge && (
            <div key={gauge[0]}>
              <b class="reading">
                {gauge[1]}
                {gauge[2] && <small>{gauge[2]}</small>}
              </b>
              <span>{gauge[0]}</span>
              {gauge[3] && <LevelBar {...gauge[3]} />}
            </div>
          ),
      )}
    </div>
  )
}
