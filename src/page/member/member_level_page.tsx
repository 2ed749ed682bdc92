/*
 * Shows the user's member level with a table of the levels below it. MemberLevelLogic holds the
 * loaded data; getPageStateView gets that logic together with the content and the texts and taps
 * for the empty and failed states. The hero card and the table are both fed from the same
 * pageData, so they can't disagree about which response they show. The top bar stands outside this
 * switch and stays usable in every state.
 */
import { definePage } from '../../lib_base/routers/page_entry'
import { useRoute } from '../../lib_base/routers/route_context'
import { AppSystemUiRegion } from '../../lib_base/widgets/basic/app_system_ui_region'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import { getPageStateView } from '../../lib_base/widgets/state/page_state_view'
import { MemberLevelLogic } from '../../logic/member/member_level_logic'
import { lightIcons } from '../../platform/system_bars/system_bars'
import { CommonAppBarBackButton } from '../common/bars/common_app_bar'
import { MemberLevelHeroCard } from './member_level_hero_card'
import css from './member_level_page.module.css'
import { MemberLevelTable } from './member_level_table'

/**
 * Ties the view to a logic made by create. The view relies on getting that logic as a prop and
 * makes none itself.
 */
export const memberLevelPage = definePage({
  create: () => new MemberLevelLogic(),
  view: MemberLevelPage,
})

function MemberLevelPage({ logic }: { readonly logic: MemberLevelLogic }) {
  // Both the empty and the failed state offer this as their way out. The promise is dropped on
  // purpose: the outcome is read from the logic, not from the call.
  const reload = () => void logic.loadInitial()
  return (
    <AppSystemUiRegion style={lightIcons}>
      <main class={css.page} data-theme="dark" data-key="member_level_page">
        <TopBar />
        <div class={css.body}>
          {getPageStateView(
            logic,
            () =>
              logic.pageData && (
                <div class={css.content} data-key="member_level_scroll_view">
                  <MemberLevelHeroCard data={logic.pageData} />
                  <MemberLevelTable groups={logic.pageData.groupedLevels} />
                </div>
              ),
            {
              emptyMessage: '暂无会员等级信息',
              emptyOnPressed: reload,
              errorActionLabel: '重新加载',
              errorOnPressed: reload,
            },
          )}
        </div>
      </main>
    </AppSystemUiRegion>
  )
}

/**
 * Needs no data from the logic, so the back button and the rule about points work before anything
 * has loaded. The colours are fixed for the page's dark theme.
 */
function TopBar() {
  // May be missing, hence the optional call on tap: without a route the back button does nothing.
  const route = useRoute()
  return (
    <header class={css.bar} data-key="member_level_top_bar">
      <CommonAppBarBackButton
        dataKey="member_level_back_button"
        backgroundColor="#ffffff1f"
        iconColor="#ffffff"
        onTap={() => route?.back()}
      />
      <h1 data-key="member_level_title">会员等级</h1>
      <button
        type="button"
        class={css.rule}
        data-ink=""
        data-key="member_level_point_rule_button"
        onClick={() =>
          void XDialog.showAlert({
            title: '如何获得积分',
            message: '消耗1钻石，就获得1积分。',
            confirmText: '我知道了',
            showCloseButton: false,
          })
        }
      >
        如何得积分
      </button>
    </header>
  )
}
