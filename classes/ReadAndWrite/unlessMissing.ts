import { messageOf } from '../../common/errors'

/** What the module says of a file that it does not have; on the plain link it is a number. */
const missing = new Set(['file does not exist', 'failed [4]'])

/** The result of `work`, or undefined if the module doesn't have the file. */
export async function unlessMissing<Result>(work: Promise<Result>): Promise<Result | undefined> {
  try {
    return await work
  } catch (error) {
    if (missing.has(messageOf(error))) return undefined
    throw error
  }
}
