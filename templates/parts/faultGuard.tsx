import { Component, type ComponentChildren } from 'preact'

/** Keeps a fault inside: what fails to draw leaves its place empty until the next redraw, which tries it again. */
export class FaultGuard extends Component<{ children: ComponentChildren }> {
  #failed = false
  #reported = ''

  override componentDidCatch(error: unknown): void {
    // A coach sends frames all the time, and each of them redraws the page.
    if (this.#reported !== String(error)) console.error(error)
    this.#reported = String(error)
    this.#failed = true
    this.setState({})
  }

  render() {
    const { children } = this.props
    const shown = this.#failed ? null : children
    this.#failed = false
    return shown
  }
}
