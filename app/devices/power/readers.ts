import type { Reader } from '../../rvc/dispatchTable'

/** The devices that read a message: those that have an operation of its name. */
export function readersAmong<Message extends string>(
  devices: (object | undefined)[],
  message: Message,
): Reader<Message>[] {
  return devices.filter((device): device is Reader<Message> => device !== undefined && message in device)
}
