/** Ports with nothing plugged into them. */
const free = (...ports: string[]) => Object.fromEntries(ports.map(port => [port, '']))
/**
 * Port numbers start at 1 although the index starts at 0: hdmi(3) gives { hdmi1: '', hdmi2: '',
 * hdmi3: '' }. Each call builds a new object, so the inputs and outputs of a matrix don't share
 * one.
 */
const hdmi = (count: number) => free(...Array.from({ length: count }, (_, i) => `hdmi${i + 1}`))

/**
 * The named fields are required of each model; whatever only some models have goes through the
 * index signature.
 */
export interface CatalogModel {
  defaultName: string
  /**
   * A file name without its folder: AudioVideo puts "avSetup/irCodes/" before the field of this
   * name in a device's record. If irCodes has nothing under that path, the device reacts to no
   * command.
   */
  irCodeLocation: string
  type: string
  /**
   * Being unknown, these values must be narrowed before use, and the compiler doesn't notice a
   * misspelt name. Spelling matters for protocol: AvDevice compares a record's protocol exactly,
   * and reports nothing for one it doesn't list.
   */
  [field: string]: unknown
}

/** The audio-video devices that an owner can add, by make and model. */
export const avCatalog: Record<string, Record<string, CatalogModel>> = {
  Brinley: {
    'TV 43': {
      defaultName: 'Brinley TV',
      irCodeLocation: 'Brinley TV 1v1.json',
      type: 'display',
      input: hdmi(3),
      audioConnection: free('optical 1'),
    },
    'Matrix 4x4': {
      defaultName: 'Brinley Matrix',
      irCodeLocation: 'Brinley Matrix 1v1.json',
      type: 'switch',
      input: hdmi(4),
      output: hdmi(4),
    },
    'Sound Bar': {
      defaultName: 'Brinley Sound Bar',
      irCodeLocation: 'Brinley Sound Bar 1v1.json',
      type: 'switch',
      audioConnection: free('optical 1', 'Bluetooth'),
      receiverAct: true,
      image: 'soundBar',
    },
  },
  Integra: {
    'Receiver 3': {
      defaultName: 'Integra Receiver',
      irCodeLocation: 'Integra Zone 1 1v1.json',
      type: 'switch',
      protocol: 'IntegraReceiver',
      input: hdmi(2),
      output: hdmi(1),
      audioConnection: free('TV', 'CBL/SAT', 'BD/DVD', 'STRM Box'),
      zone2: free('Out'),
      circuits: { on: [], off: [] },
      receiverAct: true,
    },
  },
  DirecTV: {
    Receiver: {
      defaultName: 'DirecTV Receiver',
      irCodeLocation: 'direcTV.json',
      type: 'satellite',
      protocol: 'DirecTV',
    },
  },
  Oppo: {
    Player: {
      defaultName: 'Oppo Player',
      irCodeLocation: 'Oppo Bluray 1v1.json',
      type: 'bluray',
      protocol: 'OppoBluray',
    },
  },
  Calder: {
    Box: { defaultName: 'Calder Box', irCodeLocation: 'Calder Box 1v1.json', type: 'appleTV' },
    Stick: {
      defaultName: 'Calder Stick',
      irCodeLocation: 'Calder Stick 1v1.json',
      type: 'computerStick',
      displayForPowerToggle: true,
    },
    'Dash Radio': { defaultName: 'Calder Radio', irCodeLocation: 'Calder Radio 1v1.json', type: 'radio' },
    Antenna: { defaultName: 'Calder Antenna', irCodeLocation: 'zonesTv.json', type: 'tvtuner' },
  },
}
