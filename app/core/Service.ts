import type { Services } from '../services'

/** Every service and screen controller: one object, which reads the others from `services` when it needs them. */
export class Service {
  constructor(readonly services: Services) {}

  /**
   * Empties what the configuration of the coach gave, before another one takes its place.
   *
   * Some services take over all that a new instance has: their constructor must not listen to anything.
   */
  forgetCoach(): void {}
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
