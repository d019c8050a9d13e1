/*
 * Lists the ports of one display or switch, section by section, and leaves out sections that have
 * none. Ports and Circuits turn their different records into the same Line, which only needs a
 * text for the use and two callbacks. Those callbacks go to av_qvCtrl with the section and port,
 * so nothing is changed here directly.
 */
import { touch } from '../../app/core/gestures'
import { attachedTo } from '../../classes/AV/AvPorts'
import type { AvZoneDevice, PortSection } from '../../classes/AV/AvZoneMap'
import { BoxHead } from '../parts/boxHead'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

interface OfDevice {
  device: AvZoneDevice
}

/** What is plugged into a display or switch, and which circuits go on and off with it. */
export function AvConnections({ device }: OfDevice) {
  const { av_qvCtrl } = useServices()
  return (
    <>
      <BoxHead title={av_qvCtrl.createDisplayName(device)} />
      <Ports device={device} section="input" title="Input Ports:" />
      <Ports device={device} section="output" title="Output Ports:" />
      <Ports device={device} section="audioConnection" title="Audio Connection:" />
      <Circuits device={device} />
      <Ports device={device} section="zone2" title="Zone 2:" />
    </>
  )
}

/**
 * A device without this section counts as having no ports, and then not even the heading is drawn.
 */
function Ports({ device, section, title }: OfDevice & { section: PortSection; title: string }) {
  const { av_qvCtrl, av_qv_Svc } = useServices()
  const ports = device[section] ?? {}
  // Turns the pairs into a lookup by port name, so that free ports can be listed too and simply
  // find nothing.
  const attached = Object.fromEntries(attachedTo(ports))
  if (Object.keys(ports).length === 0) return null
  return (
    <>
      <BoxHead title={title} />
      {Object.keys(ports).map(port => {
        // The key stands in for a missing name. A free port ends with both texts empty, so its use
        // is trimmed from one space to '' and Line hides the key that frees it.
        const { deviceKey = '', deviceName = deviceKey } = attached[port] ?? {}
        // The coach may not have the device any more.
        const { deviceLocation = '' } = av_qv_Svc.deviceList[deviceKey] ?? {}
        return (
          <Line
            key={port}
            port={port}
            name={`${title} ${port}`}
            use={`${deviceLocation} ${deviceName}`.trim()}
            free={() => av_qvCtrl.disconnectDevice(section, port)}
            edit={() => av_qvCtrl.attachDevice(section, port)}
          />
        )
      })}
    </>
  )
}

function Circuits({ device: { circuits = {} } }: OfDevice) {
  const { av_qvCtrl } = useServices()
  // An empty list still counts as a port: with on: [] and no off, one line appears, without a use
  // and with only the edit key.
  const ports = (['on', 'off'] as const).filter(port => circuits[port])
  if (ports.length === 0) return null
  return (
    <>
      <BoxHead title="Circuits:" />
      {ports.map(port => (
        <Line
          key={port}
          port={port}
          name={`Circuits: ${port}`}
          use={circuits[port]?.length ? 'Click pencil to view selected circuits' : ''}
          free={() => av_qvCtrl.disconnectDevice('circuits', port)}
          edit={() => av_qvCtrl.attachCircuit(port)}
        />
      ))}
    </>
  )
}

/**
 * What a line needs, whether it stands for a port or for the on or off list of circuits.
 */
interface PortLine {
  port: string
  /** Tells its keys from those of other ports. */
  name: string
  /** What is connected there, if anything is. */
  use: string
  free: () => void
  edit: () => void
}

function Line({ port, name, use, free, edit }: PortLine) {
  return (
    <div class="row">
      <p>
        {port} <span class="quiet">{use}</span>
      </p>
      <div class="keyRow">
        {use && (
          <button class="iconKey" aria-label={`Free ${name}`} {...touch(free)}>
            <Icon path="img/frame/delete.svg" />
          </button>
        )}
        <button class="iconKey" aria-label={`Edit ${name}`} {...touch(edit)}>
          <Icon path="img/frame/edit.svg" />
        </button>
      </div>
    </div>
  )
}
