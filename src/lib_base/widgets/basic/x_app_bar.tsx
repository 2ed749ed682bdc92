/*
 * Draws a page's header from its title and the route it stands in: the back button shows unless
 * that route is the navigator's first, and pressing it calls the route's own back.
 */
import { tsEmphasis } from '../../ext/number_shorthands'
import { appNavigator } from '../../routers/navigator'
import { useRoute } from '../../routers/route_context'
import css from './x_app_bar.module.css'

export const BackIcon = () => (
  <svg width="24" height="24" viewBox="0 0 24 24" aria-hidden="true">
    <path
      d="M15 5l-7 7 7 7"
      fill="none"
      stroke="currentColor"
      stroke-width="2"
      stroke-linecap="round"
      stroke-linejoin="round"
    />
  </svg>
)

/** The plain bar of the base's own pages: a title, and a way back where there is one. */
export function XAppBar({ title }: { title: string }) {
  const route = useRoute()
  // Compared by identity: what counts is the place in the navigator, not which page it is.
  const isFirst = appNavigator.routes[0] === route
  return (
    <header class={css.bar}>
      {!isFirst && (
        <button
          type="button"
          class={css.back}
          data-key="app_bar_back"
          aria-label="返回"
          onClick={() => route?.back()}
        >
          <span class={css.square} data-ink="">
            <BackIcon />
          </span>
        </button>
      )}
      <h1 class={css.title} style={tsEmphasis(18)}>
        {title}
      </h1>
    </header>
  )
}
