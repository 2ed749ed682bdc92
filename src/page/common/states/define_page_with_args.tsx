import type { ComponentChild } from 'preact'
import type { BaseLogic } from '../../../lib_base/controller/base_logic'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { InvalidArgsFallback } from './invalid_args_fallback'

interface PageWithArgs<Logic extends BaseLogic> {
  /** Gives nothing for arguments that the page can't work with. */
  readonly create: (route: Route) => Logic | undefined
  readonly view: (props: { readonly logic: Logic; readonly route: Route }) => ComponentChild
  /** What the user reads then. */
  readonly invalidArgs: string
}

/** A page that leaves again when it was opened without what it needs. */
export const definePageWithArgs = <Logic extends BaseLogic>(page: PageWithArgs<Logic>) =>
  definePage({
    create: page.create,
    view: ({ logic, route }) =>
      logic ? (
        <page.view logic={logic} route={route} />
      ) : (
        <InvalidArgsFallback message={page.invalidArgs} route={route} />
      ),
  })
