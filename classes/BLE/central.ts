import type { BleError } from '../../platform/Platform'

/** Asks the central for one thing. Fails with the central's error text. */
export function ask<Result = unknown>(
  question: (succeeded: (result: Result) => void, failed: (error: BleError) => void) => void,
): Promise<Result> {
  return new Promise((resolve, reject) => question(resolve, error => reject(errorText(error))))
}

/** The text that stands for an error, which is logged with whatever else the central says about it. */
export function errorText({ error, message }: BleError): string {
  console.error(message === undefined ? error : `${error} (${message})`)
  return error
}
