import { Service } from './Service'

/** The theme page. */
export class ColorCtrl extends Service {
  /** The controls that show the current colours, and whether each looks switched on. */
  fakeLight = false
  fakeHVAC = false
  fakeTankHeater = false

  setActive(key: string, name: string): void {
    this.services.colorSvc.setActive(key, name)
  }

  selectNewColor(key: string): void {
    this.services.colorSvc.selectNewColor(key)
  }

  resetColors(): void {
    this.services.colorSvc.reset()
  }
}
