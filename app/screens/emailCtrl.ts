import { Service } from '../core/Service'
import type { MailRequest } from '../rvc/mailRelay'

/** A description of so few characters tells support nothing. */
const TOO_SHORT = 5

/** A mail from the owner to support, which also gets to know the coach and its module. */
export class EmailCtrl extends Service {
  /** What the owner has typed. It stays after the mail was sent. */
  readonly info = { name: '', phoneNumber: '', description: '', useNativeEmailClient: true }
  sending = false

  async sendEmail(): Promise<void> {
    const { RootState, dgnSvc, platform } = this.services
    const { description, useNativeEmailClient } = this.info
    if (this.sending) return
    if (description.trim().length <= TOO_SHORT) {
      platform.dialogs.alert('Discription of your issue is to short.')
      return
    }
    this.sending = true
    const isSent = await dgnSvc.sendEmail(this.#compose(), useNativeEmailClient)
    this.sending = false
    if (isSent && !useNativeEmailClient) {
      RootState.changeScreen('settings', 'footer')
      platform.dialogs.alert('email has been sent!')
    }
  }

  #compose(): MailRequest {
    const { RootState, bleSocketSvc, build } = this.services
    const { coach, selectedFloorPlan, serverVersion, configVersion } = RootState
    const { name, phoneNumber, description } = this.info
    const lines = [
      'User Info: ',
      `Name: ${name || 'No name given'}`,
      `Number: ${phoneNumber || 'No phone number given'}`,
      `Description: ${description || 'No description given'}`,
      '',
      'Coach Info: ',
      `Make: ${coach.manufacturer || 'unknown'}`,
      `Model: ${coach.make || 'unknown'}`,
      `Version: ${coach.ver || 'unknown'}`,
      `Minor Version: ${coach.minorVer || 'unknown'}`,
      `Floor plan: ${selectedFloorPlan || 'unknown'}`,
      `Module: ${bleSocketSvc.BLEName || 'unknown'}`,
      `Module Firmware: ${serverVersion || 'unknown'}`,
      `Config: ${configVersion || 'unknown'}`,
    ]
    return {
      emailList: build.supportAddress,
      ccList: '',
      subject: `Tech Support Request ${new Date()}`,
      body: lines.join('\r\n'),
    }
  }
}
