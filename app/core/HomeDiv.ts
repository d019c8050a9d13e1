/** One widget of the home screen. */
export class HomeDiv {
  /** On the home screen. */
  present = true
  /** Chosen while the home screen is being customised. */
  checked = true

  /** `order` is its place among the widgets, from 1. */
  constructor(
    public order: number,
    public refName: string,
  ) {}
}
