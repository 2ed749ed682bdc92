import type { ComponentChild } from 'preact'
import { useEffect, useState } from 'preact/hooks'
import type { BaseLogic } from '../../lib_base/controller/base_logic'
import { registry } from '../../lib_base/controller/registry'
import { openOnlyPage } from '../../lib_base/routers/open_page'
import { definePage } from '../../lib_base/routers/page_entry'
import type { Route } from '../../lib_base/routers/route'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../manager/user/user_manager'

interface CompanionPage<Logic extends BaseLogic> {
  /** Gives nothing for arguments that the page can't work with. */
  readonly create: (route: Route) => Logic | undefined
  readonly view: (props: { readonly logic: Logic; readonly route: Route }) => ComponentChild
  /** What the user reads then, before the page leaves. */
  readonly invalidArgs?: string
  /** Closes the page when left out. */
  readonly leave?: (route: Route) => void
}

/** The user acts as a companion, and so sees a companion's panel. */
const canAccessCompanionSkillManagement = (): boolean =>
  registry.tryFind(UserManager)?.user.shouldShowCompanionProfilePanel ?? false

/** A page of a companion's workbench. Nobody else gets in: for them its controller isn't even made. */
export const defineCompanionPage = <Logic extends BaseLogic>({
  create,
  view: View,
  invalidArgs = '',
  leave = (route) => route.close(),
}: CompanionPage<Logic>) =>
  definePage({
    create: (route): Logic | undefined => (canAccessCompanionSkillManagement() ? create(route) : undefined),
    view: ({ logic, route }) =>
      logic ? (
        <View logic={logic} route={route} />
      ) : (
        <CompanionInvalidRouteFallback route={route} message={invalidArgs} leave={leave} />
      ),
  })

interface FallbackProps {
  readonly route: Route
  readonly message: string
  readonly leave: (route: Route) => void
}

/** Says why there is nothing to see, and leaves; when something covers it, once that is gone. */
function CompanionInvalidRouteFallback({ route, message, leave }: FallbackProps) {
  const [canAccess] = useState(canAccessCompanionSkillManagement)
  const { isOnTop } = route
  useEffect(() => {
    if (!isOnTop) return
    AppToast.show(canAccess ? message : '请先切换到陪玩师面板')
    if (canAccess) leave(route)
    else void openOnlyPage('/home', { initialTab: 4 })
  }, [isOnTop])
  return null
}
