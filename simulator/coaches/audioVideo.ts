/*
 * Builds the audio and video data of a coach from one set of devices. Each device is made once
 * from the catalogue; connected then places it in a zone, and plug leaves a short record of it in
 * the ports of its neighbours. The zones and the flat list of devices are both handed over as JSON
 * text. A cable between two devices that have their own entry in a zone is written at both ends,
 * so moving it takes two edits.
 */
import { avCatalog } from '../avCatalog'
import { AudioVideo } from '../coach/AudioVideo'
import type { CoachFile } from '../coach/CoachFile'

/**
 * Devices with infrared control share this one gateway and differ only in the port they hear.
 */
const GATEWAY = '192.168.124.104'
/** When the devices were added. */
const ADDED = 1767225600000

type Ports = Record<string, object | ''>
type Device = ReturnType<typeof device>

/** A model of the catalogue that stands in a zone. It hears a port of the gateway, the network or the bus. */
function device(
  deviceName: string,
  [deviceMake, deviceModel]: [make: string, model: string],
  deviceLocation: string,
  { GCPort = '', networkAddr = '', ...more }: { GCPort?: string; networkAddr?: string; [field: string]: unknown },
) {
  // The gateway is filled in only for a device that has a port on it.
  const GCAddress = GCPort && GATEWAY
  // A port of the gateway wins over a network address. The receiver and the satellite have both
  // and get IR, the player has only an address and gets IP Control/Feedback, the radio has neither
  // and gets CAN.
  const deviceControl = GCPort ? 'IR' : networkAddr ? 'IP Control/Feedback' : 'CAN'
  // The catalogue comes first and the extra fields last, so a caller can replace what stands
  // between, as the receiver does with doNotControlTv. The key is the name followed by ADDED, so
  // names have to differ: of two equal ones, only the later would stay in deviceList.
  return {
    ...avCatalog[deviceMake][deviceModel],
    deviceKey: `${deviceName}${ADDED}`,
    deviceName,
    deviceMake,
    deviceModel,
    deviceLocation,
    GCAddress,
    GCPort,
    networkAddr,
    controlDeviceAddress: { GCAddress, networkAddr, deviceControl },
    allowedZones: [],
    doNotControlTv: 'No',
    devicePort: '',
    ...more,
  }
}

/**
 * Devices may share a port of the gateway: the living room TV, the box and the antenna all hear
 * port 1.
 */
const livingTv = device('Living TV', ['Brinley', 'TV 43'], 'living', { GCPort: '1' })
const bedroomTv = device('Bedroom TV', ['Brinley', 'TV 43'], 'bedroom', { GCPort: '2' })
const matrix = device('Matrix', ['Brinley', 'Matrix 4x4'], 'living', { GCPort: '3' })
const receiver = device('Receiver', ['Integra', 'Receiver 3'], 'living', {
  GCPort: '3',
  networkAddr: '192.168.124.60',
  doNotControlTv: 'Yes',
})
const soundBar = device('Sound Bar', ['Brinley', 'Sound Bar'], 'bedroom', { GCPort: '2' })
const satellite = device('Satellite', ['DirecTV', 'Receiver'], 'living', { GCPort: '3', networkAddr: '192.168.124.52' })
const player = device('Blu-ray', ['Oppo', 'Player'], 'living', { networkAddr: '192.168.124.70' })
const box = device('Streaming', ['Calder', 'Box'], 'living', { GCPort: '1' })
const antenna = device('Antenna', ['Calder', 'Antenna'], 'living', { GCPort: '1' })
const stick = device('Stick', ['Calder', 'Stick'], 'bedroom', { GCPort: '2' })
const radio = device('Dash Radio', ['Calder', 'Dash Radio'], 'living', { doNotControlTv: 'Yes' })

/** What a port tells of the device that is plugged into it. */
function plug({ deviceKey, deviceName, deviceMake, deviceModel, irCodeLocation, type, ...addresses }: Device) {
  const { controlDeviceAddress, GCPort, devicePort } = addresses
  const names = { deviceKey, deviceName, deviceMake, deviceModel, irCodeLocation, type }
  // The port maps of the device are left out. The record stays flat that way, although the wiring
  // leads from a device to its neighbour and back.
  return { ...names, controlDeviceAddress, GCPort, devicePort, input: '', output: '' }
}

/** A device in its zone, with what is plugged into its ports; the others are free. */
function connected(device: Device, plugged: Record<string, Record<string, Device>>) {
  const ports = Object.entries(plugged).map(([kind, devices]) => {
    const taken = Object.fromEntries(Object.entries(devices).map(([port, other]) => [port, plug(other)]))
    // The ports of the catalogue come first and the taken ones are laid over them, so plugging
    // into hdmi1 and hdmi3 leaves the rest of the map as it was. A kind that the device lacks gets
    // just the plugged ports.
    return [kind, { ...((device as Record<string, unknown>)[kind] as Ports), ...taken }]
  })
  // This is a new object, ready to be spread into a zone. The device itself does not change, so
  // deviceList shows its ports without the plugs.
  return { [device.deviceKey]: { ...device, ...Object.fromEntries(ports) } }
}

/**
 * Five devices have an entry of their own here. The other six, such as the player, appear only in
 * the ports they are plugged into.
 */
const zones = {
  living: {
    name: 'Living Room',
    ...connected(livingTv, { input: { hdmi1: receiver, hdmi3: antenna }, audioConnection: { 'optical 1': receiver } }),
    ...connected(matrix, {
      input: { hdmi1: satellite, hdmi2: player, hdmi3: box, hdmi4: radio },
      output: { hdmi1: receiver, hdmi2: bedroomTv },
    }),
    ...connected(receiver, {
      input: { hdmi1: matrix },
      output: { hdmi1: livingTv },
      audioConnection: { TV: livingTv },
    }),
  },
  bedroom: {
    name: 'Bedroom',
    ...connected(bedroomTv, { input: { hdmi1: matrix, hdmi2: stick }, audioConnection: { 'optical 1': soundBar } }),
    ...connected(soundBar, { audioConnection: { 'optical 1': bedroomTv } }),
  },
}
/**
 * A device has to be added here by hand as well: one that is only plugged in above would be
 * missing from the list.
 */
const devices = [livingTv, bedroomTv, matrix, receiver, soundBar, satellite, player, box, antenna, stick, radio]
const deviceList = Object.fromEntries(devices.map(device => [device.deviceKey, device]))

export default {
  about: 'Watches and hears everything in two zones, with a matrix, a receiver and their remotes.',
  families: [AudioVideo],
  avData: { zones: JSON.stringify(zones), deviceList: JSON.stringify(deviceList) },
  configuration: {
    views: { avZone: true },
    avZones: ['living', 'bedroom'],
    circuits: {
      // Lights that may go on and off with a device
      dcDim: { circuits: { 2: { activitySelectable: true }, 13: { activitySelectable: true } } },
      dcLoad: {
        circuits: {
          21: {
            refName: 'subwoofer',
            name: 'Subwoofer',
            type: 'subwoofer',
            statusPGN: '0x19FFBD00',
            on: ['can,0x19FFBC00,0x15,0xFF,0xC8,0x00,0x01,0xFF,0xFF,0xFF'],
            off: ['can,0x19FFBC00,0x15,0xFF,0x00,0x00,0x03,0xFF,0xFF,0xFF'],
          },
        },
      },
    },
  },
} satisfies CoachFile
