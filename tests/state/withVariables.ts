import type { CvCircuit } from '../../common/circuit'
import { aCoach, type Coach } from '../coach'

interface CoachWithVariables extends Coach {
  variable(refName: string): CvCircuit
  /** The coach tells the value of a configuration variable. */
  report(refName: string, value: number): void
}

/** A coach with configuration variables by refName, and with other circuits on its dimmers. */
export function withVariables(variables: Record<string, object>, dimmers: Record<string, object> = {}) {
  const listed = Object.entries(variables).map(([refName, fields], i) => [9 + i, { refName, ...fields }])
  const coach = aCoach({
    circuits: {
      agsStatus: { circuits: Object.fromEntries(listed) },
      dcDim: {
        circuits: Object.fromEntries(
          Object.entries(dimmers).map(([refName, fields], i) => [i, { refName, ...fields }]),
        ),
      },
    },
  })
  const variable = (refName: string): CvCircuit => coach.RootState.circuits[refName]
  return Object.assign(coach, {
    variable,
    report: (refName: string, value: number) => coach.receive('15FCE', [Number(variable(refName).circuit), 0, value]),
  }) as CoachWithVariables
}
