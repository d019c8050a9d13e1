import type { ComponentChildren } from 'preact'
import { touch } from '../../app/core/gestures'

interface Text {
  children: ComponentChildren
  /** The key that says that it was read, and what follows. */
  answer: string
  onAnswer: () => void
}

/** A screen that has to be read before the next one opens. The footer leads away from it. */
export function Caution({ children, answer, onAnswer }: Text) {
  return (
    <div class="contentArea">
      <section class="contentBox lines">
        <h2 class="warning">CAUTION!</h2>
        <p>{children}</p>
        <button class="bttn" {...touch(onAnswer)}>
          {answer}
        </button>
      </section>
    </div>
  )
}
