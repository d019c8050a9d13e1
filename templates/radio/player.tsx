import type { ComponentChildren } from 'preact'
import type { Touches } from '../../app/core/gestures'
import { Icon } from '../parts/icon'
import { Slider } from '../parts/slider'
import { useServices } from '../useServices'

interface Playing {
  /** What plays, and what is to be known of it. */
  title?: ComponentChildren
  details?: string[]
  /** The keys that play and skip. */
  children: ComponentChildren
}

/** What a radio plays. It is as high for a station as for a track: what lies below it stays where it is. */
export function Player({ title, details = [], children }: Playing) {
  return (
    <div class="player">
      <b>{title}</b>
      <span class="quiet">{details[0]}</span>
      <span class="quiet">{details[1]}</span>
      <div class="keyRow">{children}</div>
    </div>
  )
}

/** The station, as large as it is read most. */
export function Frequency({ value, isAm }: { value: string | number; isAm: boolean }) {
  return (
    <span class="reading">
      {value} <small>{isAm ? 'kHz' : 'MHz'}</small>
    </span>
  )
}

interface Volume {
  name: string
  text: string
  max: number
  step?: number
  value: number
  /** Shows the volume. */
  set: (value: number) => void
  /** Sends it, which may have to wait until the link is free. */
  send: (value: number) => void
  /** The finger has left it. */
  end?: () => void
}

export function VolumeSlider({ set, send, ...slider }: Volume) {
  const { sliders } = useServices()
  const slide = (value: number) => {
    set(value)
    sliders.slide(slider.name, () => send(value))
  }
  return <Slider {...slider} slide={slide} />
}

interface Key extends Touches {
  /** Its picture, "av/play". */
  icon: string
  /** What a screen reader calls it. */
  name: string
  /** "good" or "warning". */
  color?: string
  /** The text below its picture. */
  children?: ComponentChildren
}

export function MediaKey({ icon, name, color = '', children, ...touches }: Key) {
  return (
    <button class={`bttn ${children ? 'tile' : ''} ${color}`} aria-label={name} {...touches}>
      <Icon path={`img/${icon}.svg`} />
      {children}
    </button>
  )
}
