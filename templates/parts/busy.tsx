import { Icon } from './icon'

/** Something is about to answer. */
export function Busy() {
  return (
    <span class="rotateOnLoad" role="status" aria-label="Please wait">
      <Icon path="img/frame/connecting.svg" />
    </span>
  )
}
