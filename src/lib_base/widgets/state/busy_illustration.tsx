import { useEffect, useRef } from 'preact/hooks'
import { followSight } from '../../../platform/motion/follow_sight'
import css from './busy_illustration.module.css'
import { CompanionFigure } from './companion_figure'

/** The companion hops while one waits, but not unseen: each frame of a scroll would have to work out where it is. */
export function BusyIllustration() {
  const box = useRef<HTMLDivElement>(null)
  useEffect(
    () =>
      box.current
        ? followSight(box.current, (isSeen) => box.current?.toggleAttribute('data-seen', isSeen))
        : undefined,
    [],
  )
  return (
    <div ref={box} class={css.busy} data-key="state_busy_lottie">
      <div class={css.shadow} />
      <svg class={css.figure} viewBox="-44 -44 88 80" aria-hidden="true">
        <CompanionFigure mood="glad" />
      </svg>
    </div>
  )
}
