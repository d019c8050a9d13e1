/*
 * Draws a box of three sample tiles above a box of theme keys, both fed by `colorSvc`. Neither
 * component holds state of its own: a touch flips a flag on that service or calls one of its
 * methods, and the classes and `aria-pressed` are read back from it when the page is drawn.
 */
import { touch } from '../../app/core/gestures'
import { BoxHead } from '../parts/boxHead'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** The colour themes to choose from, with some controls that show the current colours. */
export function ColorSelection() {
  const { RootState, colorSvc } = useServices()
  // A theme marked `exclude` gets no key, and without `themes` the list is empty: of `{ a: {
  // exclude: true }, b: {} }` only `b` is left.
  const themes = Object.entries(colorSvc.themes ?? {}).filter(([, { exclude }]) => !exclude)

  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead title="Example Buttons" />
        <div class="buttonArea">
          <Example name="Light" control="fakeLight" active="lightActive" icon="vardane/light" />
          <Example name="Climate" control="fakeHVAC" active="hvacOrange" icon="vardane/hvac" />
          <Example name="Heater" control="fakeTankHeater" active="activeBttn" icon="vardane/tankHeater" />
        </div>
      </section>
      <section class="contentBox">
        <BoxHead title="Theme Selector" />
        <div class="buttonArea">
          {themes.map(([key, { name, state }]) => (
            <button
              key={key}
              class={state ? 'bttn activeBttn' : 'bttn'}
              aria-pressed={state}
              {...touch(() => colorSvc.selectNewColor(key))}
            >
              {name}
            </button>
          ))}
        </div>
        <div class="keyRow">
          <button class="bttn" {...touch(() => colorSvc.reset())}>
            Default
          </button>
          <button class="bttn" {...touch(() => RootState.changeScreen('personalizePage', 'footer'))}>
            Back
          </button>
        </div>
      </section>
    </div>
  )
}

interface ExampleProps {
  name: string
  /**
   * The flag on `colorSvc` that the tile both reads and flips, so two tiles with the same one
   * would switch together.
   */
  control: 'fakeLight' | 'fakeHVAC' | 'fakeTankHeater'
  /** The class that makes it look switched on. */
  active: string
  /**
   * Path below `img/` without its ending: "vardane/light" is drawn from `img/vardane/light.svg`.
   */
  icon: string
}

/** A control that switches nothing but its own look. */
function Example({ name, control, active, icon }: ExampleProps) {
  const { colorSvc } = useServices()
  const toggle = () => {
    // Kept on the service, so removing the tile doesn't itself reset it; an unset flag turns true
    // first.
    colorSvc[control] = !colorSvc[control]
  }
  return (
    <button
      class={colorSvc[control] ? `bttn tile ${active}` : 'bttn tile'}
      aria-label={`${name} Example`}
      aria-pressed={colorSvc[control]}
      {...touch(toggle)}
    >
      <Icon path={`img/${icon}.svg`} />
      Example
    </button>
  )
}
