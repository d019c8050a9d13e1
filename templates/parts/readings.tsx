import type { ComponentChildren } from 'preact'

type Reading = [label: string, value: ComponentChildren]

/** Lines of a label and its value: `<Readings of={[['Burner', 'Running'], hasTank && ['Tank', '158 °F']]} />`. */
export function Readings({ of }: { of: (Reading | false | '' | undefined)[] }) {
  return (
    <dl>
      {of.map(
        reading =>
          reading && (
            <div key={reading[0]} class="row">
              <dt class="quiet">{reading[0]}</dt>
              <dd>{reading[1]}</dd>
            </div>
          ),
      )}
    </dl>
  )
}
