import type { CvCircuit } from '../../common/circuit'
import { aCoach, type Coach, type ConfigPart } from '../coach'

interface CoachWithVariables extends Coach {
  variable(refName: string): CvCircuit
  /** The coach tells the value of a configuration variable. */
  report(refName: string, value: number): void
}

/**
 * A coach with configuration variables by refName, and with other circuits on its dimmers.
 *
 * What else it has can follow: `withVariables({ page: { type: 'optsPage' } }, {}, { views: { shades: true } })`.
 */
export function withVariables(
  variables: Record<string, object>,
  dimmers: Record<string, object> = {},
  { circuits, ...document }: ConfigPart = {},
) {
  const listed = Object.entries(variables).map(([refName, fields], i) => [9 + i, { refName, ...fields }])
  const coach = aCoach({
    ...document,
    circuits: {
      ...circuits,
      agsStatus: { circuits: Object.fromEntries(listed) },
      dcDim: {
        circuits: Object.fromEntries(
          Object.entries(dimmers).map(([refName, fields], i) => [i, { refName, ...fields }]),
        ),
      },
    },
  })
  const variable = (refName: string) => coach.RootState.circuits[refName] as CvCircuit
  return Object.assign(coach, {
    variable,
    report: (refName: string, value: number) => coach.receive('15FCE', [Number(variable(refName).circuit), 0, value]),
  }) as CoachWithVariables
}
