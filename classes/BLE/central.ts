import type { BleError } from '../../platform/Platform'

/** Asks the central for one thing. Fails with the central's error text. */
export function ask<Result = unknown>(
  question: (succeeded: (result: Result) => void, failed: (error: BleError) => void) => void,
): Promise<Result> {
  return new Promise((resolve, reject) => question(resolve, error => reject(logged(error))))
}

/** Logs an error with all that the central says about it, and gives the text that stands for it. */
export function logged({ error, message }: BleError): string {
  console.error(message === undefined ? error : `${error} (${message})`)
  return error
}
