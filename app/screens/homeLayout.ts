import type { HomeDiv } from '../core/HomeDiv'
import type { HomeWidget } from '../state/backendSvc'
import { widgetsOf } from '../state/homeScreen'
import type { HomeCtrl } from './HomeCtrl'

/** The widgets of the home screen, and how the owner chooses and orders them while it is being customised. */
export const homeLayout = {
  /** The widgets that the coach has, from the top. */
  homeWidgets(this: HomeCtrl): HomeDiv[] {
    return widgetsOf(this.services.backendSvc.contentAreaObj).sort((one, other) => one.order - other.order)
  },

  /** No widget was chosen. */
  emptyHomeScreen(this: HomeCtrl): boolean {
    return !this.homeWidgets().some(({ present }) => present)
  },

  /** Chooses a widget where it is, or leaves it out and puts it last. */
  toggleContentArea(this: HomeCtrl, name: HomeWidget): void {
    const layout = this.services.backendSvc.contentAreaObj
    const widgets = this.homeWidgets()
    const widget = widgets.find(({ refName }) => refName === name)
    if (!widget) return
    widget.checked = !widget.checked
    layout.activeViews += widget.checked ? 1 : -1
    if (widget.checked) return
    place([...widgets.filter(other => other !== widget), widget])
    // Else the browser gives the focus to its key once that has moved, and scrolls after it.
    this.services.gestures.settle()
  },

  /** Moves a widget past the one above it. The coach may have others, which are not `shown` now. */
  divUp(this: HomeCtrl, name: HomeWidget, shown: HomeDiv[]): void {
    moveWidget(this, name, -1, shown)
  },

  divDown(this: HomeCtrl, name: HomeWidget, shown: HomeDiv[]): void {
    moveWidget(this, name, 1, shown)
  },
}

/** Lets a widget and its neighbour change places, if both are chosen. */
function moveWidget(ctrl: HomeCtrl, name: HomeWidget, by: 1 | -1, shown: HomeDiv[]): void {
  const from = shown.findIndex(({ refName }) => refName === name)
  const [widget, neighbour] = [shown[from], shown[from + by]]
  if (!widget?.checked || !neighbour?.checked) return
  // Two of them may have been stored with the same number.
  place(ctrl.homeWidgets())
  const { order } = widget
  widget.order = neighbour.order
  neighbour.order = order
}

/** Numbers the widgets as they stand in the list. */
function place(widgets: HomeDiv[]): void {
  for (const [i, widget] of widgets.entries()) widget.order = i + 1
}
