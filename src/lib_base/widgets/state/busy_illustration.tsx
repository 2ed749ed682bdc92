import css from './busy_illustration.module.css'
import { CompanionFigure } from './companion_figure'

/** Hops for as long as it takes. Only whole layers move, so it costs the page nothing. */
export const BusyIllustration = () => (
  <div class={css.busy} data-key="state_busy_lottie">
    <div class={css.shadow} />
    <svg class={css.figure} viewBox="-44 -44 88 80" aria-hidden="true">
      <CompanionFigure mood="glad" />
    </svg>
  </div>
)
