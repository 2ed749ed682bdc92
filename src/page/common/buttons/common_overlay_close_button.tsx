/*
 * Draws a cross in a round button and passes taps on without the event. Closing is left to the
 * owner, and aria-label names what the icon can't say.
 */
import css from './common_overlay_close_button.module.css'

interface CommonOverlayCloseButtonProps {
  readonly dataKey?: string
  readonly onTap: () => void
}

/** The round button that closes what covers the whole screen. */
export const CommonOverlayCloseButton = ({ dataKey, onTap }: CommonOverlayCloseButtonProps) => (
  <button
    type="button"
    class={css.button}
    data-key={dataKey}
    data-ink=""
    aria-label="关闭"
    onClick={() => onTap()}
  >
    <svg width="20" height="20" viewBox="0 0 20 20" aria-hidden="true">
      <path d="m4.5 4.5 11 11m0-11-11 11" />
    </svg>
  </button>
)
