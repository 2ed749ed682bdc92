/*
 * Draws the user's own tab as one of two panels, player or companion. A flag on the user, read at
 * render, picks the figures, the menus and the look, and the logic is refreshed whenever the tab
 * comes into view. A switch is confirmed in an alert and then left to the logic, so the panel
 * changes when the flag does and not on the tap itself.
 */
import { useLayoutEffect } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { HomeProfileLogic } from '../../../logic/home/mine/home_profile_logic'
import {
  companionFigures,
  companionMenus,
  playerFigures,
  playerMenus,
} from '../../../logic/home/mine/profile_menus'
import { CommonPrimaryTabHeader } from '../../common/bars/common_text_indicator'
import css from './home_profile_tab_view.module.css'
import { ProfileMenuCard } from './profile_menu_card'
import { ProfileSummary } from './profile_summary'

/**
 * Runs while the module loads, above the view's own definition. That works because the view is a
 * hoisted function declaration; a const arrow in its place would not be initialised yet.
 */
export const homeProfileTabView = definePage({
  create: () => new HomeProfileLogic(),
  view: HomeProfileTabView,
})

interface HomeProfileTabViewProps {
  readonly logic: HomeProfileLogic
  readonly route: Route
}

/** Who the user is, what they have, and the ways to everything of their own. */
function HomeProfileTabView({ logic, route }: HomeProfileTabViewProps) {
  const { isVisible } = route
  // Runs after the first render and again whenever isVisible changes. Turning false does nothing,
  // so leaving and coming back gives one refresh.
  useLayoutEffect(() => {
    if (isVisible) void logic.refresh()
  }, [isVisible])
  const isCompanion = logic.user.shouldShowCompanionProfilePanel
  // Captures the panel drawn in this render, which is the one to leave. The header button and the
  // player menus share this function.
  const switchPanel = () => void askToSwitch(logic, isCompanion)
  // The figures card comes first, followed by the menus in the order the builders return them. The
  // companion menus are not given the switch action; there it is reached from the header, when
  // canSwitch allows it.
  const groups = isCompanion
    ? [companionFigures(logic), ...companionMenus(logic)]
    : [playerFigures(logic), ...playerMenus(logic, switchPanel)]
  return (
    <main
      // The other panel begins at its top.
      key={`${isCompanion}`}
      class={css.page}
      data-key="profile_tab_view"
      data-companion={isCompanion || undefined}
    >
      <div class={css.head}>
        <CommonPrimaryTabHeader
          text="我的"
          textKey="profile_title"
          indicatorKey="profile_title_indicator"
          trailing={logic.canSwitch && <SwitchButton isCompanion={isCompanion} onTap={switchPanel} />}
        />
        {isCompanion && (
          <span class={css.suffix} data-key="profile_title_suffix">
            （陪玩师面板）
          </span>
        )}
      </div>
      <ProfileSummary logic={logic} isCompanion={isCompanion} />
      {groups.map((group) => (
        <ProfileMenuCard key={group.key} group={group} isCompanion={isCompanion} />
      ))}
    </main>
  )
}

interface SwitchButtonProps {
  /**
   * The panel now on screen, not the one the tap leads to.
   */
  readonly isCompanion: boolean
  readonly onTap: () => void
}

const SwitchButton = ({ isCompanion, onTap }: SwitchButtonProps) => (
  <button
    type="button"
    class={css.switch}
    data-ink=""
    data-key="profile_switch_button"
    onClick={() => onTap()}
  >
    <LoadImage
      url={`assets/home/profile/${isCompanion ? 'companion_switch_icon.svg' : 'switch_icon.webp'}`}
      width={20}
      height={20}
      dataKey="profile_switch_icon"
    />
    切换
  </button>
)

/**
 * Takes the current panel and asks about the opposite one: with isCompanion true the title names
 * the player panel and the switch goes to 'player'.
 */
async function askToSwitch(logic: HomeProfileLogic, isCompanion: boolean): Promise<void> {
  const isSure = await XDialog.showAlert({
    title: isCompanion ? '切换到玩家面板' : '切换到陪玩师面板',
    message: isCompanion ? '切换后将回到玩家视角浏览和下单。' : '切换后可管理技能、订单和收入等经营能力。',
    cancelText: '取消',
    cancelKey: 'profile_identity_switch_cancel_button',
    confirmText: '切换',
    confirmKey: 'profile_identity_switch_confirm_button',
    showCloseButton: false,
  })
  // Any falsy answer ends here with the identity unchanged.
  if (isSure) await logic.switchIdentity(isCompanion ? 'player' : 'companion')
}
