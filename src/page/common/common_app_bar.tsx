/*
 * Draws a back button and an optional heading. A tap goes to the caller's onBack if there is one,
 * and otherwise to the route found through context.
 */
import type { ComponentChild } from 'preact'
import { useRoute } from '../../lib_base/routers/route_context'
import css from './common_app_bar.module.css'

interface CommonAppBarProps {
  readonly appBarKey?: string
  readonly backButtonKey?: string
  /**
   * An empty string leaves the heading out altogether.
   */
  readonly title?: ComponentChild
  /** Closes the page when left out. */
  readonly onBack?: () => void
}

/** The bar at the top of nearly every secondary page. */
export function CommonAppBar({ appBarKey, backButtonKey, title, onBack }: CommonAppBarProps) {
  // There may be no route in context; a tap without onBack then does nothing. With onBack the
  // route isn't touched, so the callback has to close the page itself.
  const route = useRoute()
  return (
    <header class={css.bar} data-key={appBarKey}>
      <button
        type="button"
        class={css.back}
        data-key={backButtonKey}
        aria-label="返回"
        onClick={() => (onBack ? onBack() : route?.back())}
      >
        <svg width="16" height="16" viewBox="0 0 16 16" aria-hidden="true">
          <path
            d="M10.5 2.5L5 8l5.5 5.5"
            fill="none"
            stroke="currentColor"
            stroke-width="2"
            stroke-linecap="round"
            stroke-linejoin="round"
          />
        </svg>
      </button>
      {title && <h1 class={css.title}>{title}</h1>}
    </header>
  )
}
