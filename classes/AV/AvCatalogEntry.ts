import type { AvDeviceRecord } from './AvDeviceRecord'

/** A model that an owner can add. What its devices have in common is as in their records, with all ports free. */
export interface AvCatalogEntry
  extends Pick<
    AvDeviceRecord,
    | 'irCodeLocation'
    | 'type'
    | 'ipProtocol'
    | 'input'
    | 'output'
    | 'audioConnection'
    | 'zone2'
    | 'circuits'
    | 'receiverAct'
    | 'turnOnTv'
    | 'displayForPowerToggle'
    | 'extraTvVolume'
    | 'image'
    | 'imageType'
  > {
  defaultName?: string
  /** In which it reports over the network: "OppoBluray". */
  protocol?: string
}

/** By make and model. */
export type AvCatalog = Record<string, Record<string, AvCatalogEntry>>
