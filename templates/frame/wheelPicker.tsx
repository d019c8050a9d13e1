import { useLayoutEffect, useRef } from 'preact/hooks'
import { touch } from '../../app/core/gestures'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'

/** The picker that a screen has opened, above everything else: columns that turn, and buttons that close it. */
export function WheelPicker() {
  const { RootState, scrollerSvc } = useServices()
  const picker = RootState.scroller
  if (!picker?.shown) return null
  const { columns, chosen, definition } = picker
  const buttons = definition.buttons ?? ['Cancel', 'Set']
  return (
    <PopUp name="Choose">
      <div class="wheels">
        {columns.map(({ data }, column) => (
          <Wheel key={column} data={data} chosen={chosen} column={column} />
        ))}
      </div>
      <div class="keyRow">
        {buttons.map(button => (
          <button key={button} class="bttn" {...touch(() => scrollerSvc.closeWheel(button))}>
            {button}
          </button>
        ))}
      </div>
    </PopUp>
  )
}

/** One column; the value in its middle is the chosen one. */
function Wheel({ data, chosen, column }: { data: (string | number)[]; chosen: number[]; column: number }) {
  const { RootState } = useServices()
  const wheel = useRef<HTMLUListElement>(null)
  const rowHeight = () => wheel.current?.firstElementChild?.clientHeight ?? 0

  useLayoutEffect(() => {
    wheel.current?.scrollTo(0, chosen[column] * rowHeight())
  }, [chosen])

  return (
    <ul
      ref={wheel}
      class="wheel"
      onScroll={({ currentTarget }) => {
        const row = Math.round(currentTarget.scrollTop / rowHeight())
        if (row === chosen[column]) return
        chosen[column] = row
        // No touch ends with a redraw here: the column may turn on by itself.
        RootState.apply()
      }}
      // A finger scrolls by itself, a mouse drags.
      onPointerMove={({ currentTarget, pointerType, buttons, movementY }) => {
        if (pointerType === 'mouse' && buttons) currentTarget.scrollTop -= movementY
      }}
    >
      {data.map((value, row) => (
        <li key={value} aria-current={row === chosen[column]}>
          {value}
        </li>
      ))}
    </ul>
  )
}
