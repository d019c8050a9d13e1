/*
 * Lists how the current inverter is set, provided that it is a Xantrex whose settings can be read.
 */
import { Xantrex } from '../../classes/Power/Xantrex'
import { BoxHead } from '../parts/boxHead'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'

/** How a Xantrex inverter is set; the 3000 series doesn't tell. */
export function XantrexSettings() {
  const { inverter } = useServices().powerSvc
  // The class alone isn't enough: an instance of Xantrex under another name gets no box either.
  // The class test comes first and gives access to the fields below.
  if (!(inverter instanceof Xantrex) || inverter.name !== 'Xantrex') return null
  const { audibleAlarm, overloadFaultRecovery, recoveryLevel, transferMode } = inverter
  return (
    <>
      <BoxHead title="Xantrex Settings" />
      <Readings
        of={[
          ['Recovery Level', recoveryLevel === 'Off' ? 'Off' : `${recoveryLevel} V`],
          ['Shutdown Recovery', overloadFaultRecovery],
          ['Transfer Mode', transferMode],
          ['Audible Alarm', audibleAlarm],
        ]}
      />
    </>
  )
}
