/*
 * Holds the two drawings for the empty and the failed state. Each sets the same figure, in another
 * mood, into a canvas of 180 by 140 and adds its own scenery around it. Both are hidden from
 * screen readers, so the words beside them have to tell the state.
 */
import { CompanionFigure } from './companion_figure'
import css from './view_state_widget.module.css'

/**
 * Later shapes cover earlier ones: the figure reaches from x 62 to 146 and so overlaps the tilted
 * sheet behind it.
 */
export const EmptyIllustration = () => (
  <svg class={css.illustration} viewBox="0 0 180 140" data-key="state_empty_illustration" aria-hidden="true">
    <ellipse cx="102" cy="123" rx="50" ry="6" fill="#2d3436" opacity="0.06" />
    <g transform="rotate(-6 60 60)">
      <rect x="24" y="22" width="66" height="78" rx="10" fill="#ffffff" />
      <rect x="24" y="22" width="66" height="78" rx="10" fill="#23c562" opacity="0.08" />
      <path
        d="M36 42h30M36 56h42M36 70h22"
        stroke="#23c562"
        stroke-width="5"
        stroke-linecap="round"
        opacity="0.18"
      />
    </g>
    <g transform="translate(104 91)">
      <CompanionFigure mood="asleep" />
    </g>
    <path
      d="M140 46h9l-9 11h9M155 26h7l-7 8.5h7"
      fill="none"
      stroke="#23c562"
      stroke-width="3"
      stroke-linecap="round"
      stroke-linejoin="round"
      opacity="0.55"
    />
  </svg>
)

/**
 * Moved down by 91, the figure's lowest point at 31 lands at 122, just on the shadow centred at
 * 123.
 */
export const ErrorIllustration = () => (
  <svg class={css.illustration} viewBox="0 0 180 140" data-key="state_error_illustration" aria-hidden="true">
    <ellipse cx="80" cy="123" rx="50" ry="6" fill="#2d3436" opacity="0.06" />
    <path
      d="M98 54a15 15 0 0 1 2-30 20 20 0 0 1 38-5 14 14 0 0 1 20 8 13.5 13.5 0 0 1 2 27z"
      fill="#23c562"
      opacity="0.14"
    />
    <path d="M145 42l-14 21h10l-5 19 18-25h-11l8-15z" fill="#ffc640" />
    <g transform="translate(78 91)">
      <CompanionFigure mood="puzzled" />
    </g>
  </svg>
)
