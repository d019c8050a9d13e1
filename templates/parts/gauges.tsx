import type { ComponentChildren } from 'preact'

type Gauge = [name: string, reading: ComponentChildren, unit?: string]

/** Readings that matter, up to three to a line, each over its name: `<Gauges of={[['House', '13.2', 'V'], hasCharge && ['Charge', 84, '%']]} />`. */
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
            </div>
          ),
      )}
    </div>
  )
}
