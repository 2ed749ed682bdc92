/*
 * A whole page around ComingLaterView, with fixed words and an app bar without a title. It needs
 * no logic object, because the route it is given is enough to close it.
 */
import { appNavigator } from '../../../lib_base/routers/navigator'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { XAppBar } from '../../../lib_base/widgets/basic/x_app_bar'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import css from './coming_later_page.module.css'
import { ComingLaterView } from './coming_later_view'

/** Stands where a page isn't built yet. */
export const comingLaterPage = definePage({ view: ({ route }) => <ComingLaterPage route={route} /> })

export function ComingLaterPage({ route }: { route: Route }) {
  // The bottom route has no page under it to return to, so the button is left out there. Routes
  // are compared by identity, so this must be the navigator's own object.
  const isFirst = appNavigator.routes[0] === route
  return (
    <main class={css.page} data-key="coming_later_page">
      <XAppBar title="" />
      <div class={css.body}>
        <ComingLaterView title="这里还在布置" text="这个页面还没有做好，会在之后的版本中开放。">
          {!isFirst && (
            <div class={css.action}>
              <XButton
                variant="primaryGradient"
                text="返回"
                width={200}
                height={48}
                onPressed={() => route.close()}
              />
            </div>
          )}
        </ComingLaterView>
      </div>
    </main>
  )
}
