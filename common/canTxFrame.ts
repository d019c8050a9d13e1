import type { CanByte, CanCommand, CanCommandRecord, CanTxFrame } from './can'

const byteNames = ['byte0', 'byte1', 'byte2', 'byte3', 'byte4', 'byte5', 'byte6', 'byte7'] as const

const isIdentifier = (id: string) => /^(0x)?[\da-f]{8}$/i.test(id)
/** Two hex digits, or three decimal ones. */
const isByte = (text: string) => /^(0x[\da-f]{1,2}|[01]\d\d|2[0-4]\d|25[0-5])$/i.test(text)

/**
 * The frame that a command asks for, or nothing unless all of it is right: the coach would take it for another command.
 *
 * In a command given as a record, the byte texts of the frame replace the bytes.
 */
export function canTxFrame(command: CanCommand): CanTxFrame | undefined {
  const { id = '', data, isSecret } = Array.isArray(command) ? fromList(command) : fromRecord(command)
  if (isIdentifier(id) && data.every(isByte)) return { id, ext: true, data, isSecret }
  console.log(`CANID NOT DEFINED, or a mistyped byte: ${isSecret ? id : [id, ...data]}`)
  return undefined
}

function fromList([id, ...bytes]: CanByte[]) {
  return { id: id as string | undefined, data: byteNames.map((_, i) => byteText(bytes[i] ?? 0)), isSecret: undefined }
}

function fromRecord(command: CanCommandRecord) {
  // A record under `canID` must name all eight bytes; one that leaves some out is a mistake and is not sent, ever.
  if (byteNames.some(name => command[name] === undefined)) command.canID = undefined
  const data = byteNames.map(name => {
    const text = byteText(command[name] ?? 0)
    command[name] = text
    return text
  })
  return { id: command.canID || command.CANID, data, isSecret: command.isSecret }
}

/** 5 is "0x05", "1F" is "0x1F"; a longer text is taken as it stands. */
function byteText(byte: CanByte): string {
  if (typeof byte === 'number') return `0x${byte.toString(16).padStart(2, '0')}`
  const prefix = ['', '0x0', '0x'][byte.length] ?? ''
  return prefix + byte
}
