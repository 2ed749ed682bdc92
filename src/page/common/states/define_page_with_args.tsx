import type { ComponentChild } from 'preact'
import { useEffect } from 'preact/hooks'
import type { BaseLogic } from '../../../lib_base/controller/base_logic'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'

export interface PageWithArgs<Logic extends BaseLogic> {
  /** Gives nothing for arguments that the page can't work with. */
  readonly create: (route: Route) => Logic | undefined
  readonly view: (props: { readonly logic: Logic; readonly route: Route }) => ComponentChild
  /** What the user reads then, before the page leaves. */
  readonly invalidArgs?: string
  /** Closes the page when left out. */
  readonly leave?: (route: Route) => void
}

/** A page that leaves again when it was opened without what it needs. */
export const definePageWithArgs = <Logic extends BaseLogic>(page: PageWithArgs<Logic>) =>
  definePage({
    create: page.create,
    view: ({ logic, route }) =>
      logic ? (
        <page.view logic={logic} route={route} />
      ) : (
        <LeavingPage route={route} message={page.invalidArgs} leave={page.leave} />
      ),
  })

interface LeavingPageProps {
  readonly route: Route
  readonly message?: string
  readonly leave?: (route: Route) => void
}

/** Says why there is nothing to see, and leaves; when something covers it, once that is gone. */
export function LeavingPage({ route, message = '', leave = (page) => page.close() }: LeavingPageProps) {
  const { isOnTop } = route
  useEffect(() => {
    if (!isOnTop) return
    AppToast.show(message)
    leave(route)
  }, [isOnTop])
  return null
}
