import type { ComponentChild } from 'preact'
import { useRef, useState } from 'preact/hooks'
import css from './cross_fade.module.css'

interface CrossFadeProps {
  /** Says when the content is another one. */
  readonly of: string
  readonly class?: string
  readonly children: ComponentChild
}

/**
 * Content that takes the place of other content: one fades out while the other fades in. With --beside, such as
 * "8% 0", which may differ by [data-of], each comes from there and goes there. --fade-time is how long it takes.
 */
export function CrossFade({ of: id, class: className, children }: CrossFadeProps) {
  const shown = useRef({ id, children })
  const [left, setLeft] = useState<{ id: string; children: ComponentChild }>()
  if (shown.current.id !== id) setLeft(shown.current)
  shown.current = { id, children }
  const isMoving = left !== undefined && left.id !== id
  const end = (event: AnimationEvent) => {
    if (event.target === event.currentTarget) setLeft(undefined)
  }
  return (
    <div class={`${css.place} ${className ?? ''}`}>
      {isMoving && (
        <div key={left.id} class={css.leaving} data-of={left.id} inert onAnimationEnd={end}>
          {left.children}
        </div>
      )}
      <div key={id} class={isMoving ? css.coming : undefined} data-of={id}>
        {children}
      </div>
    </div>
  )
}
