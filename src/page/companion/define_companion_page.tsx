import { useState } from 'preact/hooks'
import type { BaseLogic } from '../../lib_base/controller/base_logic'
import { registry } from '../../lib_base/controller/registry'
import { openOnlyPage } from '../../lib_base/routers/open_page'
import { definePage } from '../../lib_base/routers/page_entry'
import { UserManager } from '../../manager/user/user_manager'
import { definePageWithArgs, LeavingPage, type PageWithArgs } from '../common/states/define_page_with_args'

/** The user acts as a companion, and so sees a companion's panel. */
const canAccessCompanionSkillManagement = (): boolean =>
  registry.tryFind(UserManager)?.user.shouldShowCompanionProfilePanel ?? false

/** A page of a companion's workbench. Nobody else gets in: for them its controller isn't even made. */
export function defineCompanionPage<Logic extends BaseLogic>(page: PageWithArgs<Logic>) {
  const { create, view: View } = definePageWithArgs(page)
  return definePage({
    create: (route) => (canAccessCompanionSkillManagement() ? create?.(route) : undefined),
    view: (props) => {
      const [canAccess] = useState(canAccessCompanionSkillManagement)
      return props.logic || canAccess ? (
        <View {...props} />
      ) : (
        <LeavingPage
          route={props.route}
          message="请先切换到陪玩师面板"
          leave={() => void openOnlyPage('/home', { initialTab: 4 })}
        />
      )
    },
  })
}
