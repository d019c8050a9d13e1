import type { AvAddresses } from '../../../classes/AV/AvDeviceRecord'
import type { IrCodeFile } from '../../../classes/AV/IrCodeFile'
import type { AvScreenCtrl } from './AvScreenCtrl'
import type { FeedbackDevice } from './AvStateSvc'

/** Finds the devices whose reports belong to the remote of a zone. */
export const feedbackDevices = {
  /** Finds who reports for the device that the zone on view uses, and for what plays the sound if its key is given. */
  async checkIfRemoteHasFeedback(this: AvScreenCtrl, audioKey?: string): Promise<void> {
    const { av, zone } = this
    const key = this.currentDevices[zone]
    const audio = av.deviceList[audioKey ?? '']
    const device = av.deviceList[key ?? '']
    const audioFile = audio && (await this.getIRCodes(audio.irCodeLocation))
    if (audioFile) av.activeAudioFeedbackDevice = reporter(audio, { ...audioFile, CAN: undefined })
    const file = device && (await this.getIRCodes(device.irCodeLocation))
    // Meanwhile the owner may have chosen another device.
    if (file && this.currentDevices[zone] === key) av.activeFeedbackDevice = reporter(device, file)
  },
}

function reporter({ networkAddr }: AvAddresses, { IP, IR, CAN }: IrCodeFile): FeedbackDevice {
  const ipProtocol = IP ? IP.type.protocol : IR ? IR.type.ipProtocol : CAN?.type.feedbackProtocol
  return ipProtocol ? { address: networkAddr || CAN?.type.feedbackAddress, ipProtocol } : {}
}
