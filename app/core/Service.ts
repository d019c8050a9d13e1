import type { Services } from '../services'

/** Every service and screen controller: one object, which reads the others from `services` when it needs them. */
export class Service {
  constructor(readonly services: Services) {}

  /** Forgets what the configuration of the coach gave, before another one takes its place. */
  forgetCoach(): void {}
}

type ServiceWith<Fields> = new (services: Services) => Service & Fields

/** A service that has the fields of `CoachState` as well. They begin anew with each configuration; its own fields stay. */
export function serviceWith<Fields extends object>(CoachState: new () => Fields): ServiceWith<Fields> {
  return class extends Service {
    constructor(services: Services) {
      super(services)
      Object.assign(this, new CoachState())
    }

    override forgetCoach(): void {
      Object.assign(this, new CoachState())
    }
  } as ServiceWith<Fields>
}

/** What a service gains from lists of operations: `interface LightSvc extends Joined<typeof operations> {}`. */
export type Joined<Groups extends readonly object[]> = Groups extends readonly [
  infer First,
  ...infer Others extends readonly object[],
]
  ? First & Joined<Others>
  : unknown

/**
 * Gives a large service the operations that it keeps in files of their own.
 *
 * Getters and setters are copied as such; an operation that two files define is a mistake and is refused.
 */
export function addOperations(service: { prototype: object }, operations: readonly object[]): void {
  for (const group of operations) {
    for (const [name, property] of Object.entries(Object.getOwnPropertyDescriptors(group))) {
      if (Object.hasOwn(service.prototype, name)) throw new Error(`The operation ${name} is defined twice`)
      Object.defineProperty(service.prototype, name, { ...property, enumerable: false })
    }
  }
}
