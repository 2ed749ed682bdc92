/*
 * Shows the companions of one skill under an optional strip of voice rooms, with a filter button
 * in the bar. The route's arguments determine both the logic and the tag under which it is shared.
 * The logic owns the list, and its state decides whether cards or a busy, empty or error view
 * appears. Pulling and loading more go to the same list, and the cards are drawn by a virtual list
 * that needs the refresher's scroll element. Taps on cards and rooms go back to the logic.
 */
import type { ComponentChild } from 'preact'
import { useRef } from 'preact/hooks'
import { definePage } from '../../lib_base/routers/page_entry'
import type { Route } from '../../lib_base/routers/route'
import { VirtualMasonry } from '../../lib_base/widgets/list/virtual_masonry'
import { getPageStateView } from '../../lib_base/widgets/state/page_state_view'
import {
  StateBusyWidget,
  StateEmptyWidget,
  StateErrorWidget,
} from '../../lib_base/widgets/state/view_state_widget'
import { SkillCompanionListLogic } from '../../logic/skill_companion/skill_companion_list_logic'
import { SkillCompanionListRouteArgs } from '../../model/skill_companion/skill_companion_list_route_args'
import { CommonAppBar } from '../common/bars/common_app_bar'
import { LineIcon } from '../common/icons/line_icon'
import { CommonEasyRefresh } from '../common/list/common_easy_refresh'
import { SkillCompanionCard } from './skill_companion_card'
import { showSkillCompanionFilterSheet } from './skill_companion_filter_sheet'
import css from './skill_companion_list_page.module.css'
import { SkillCompanionVoiceRoomStrip } from './skill_companion_voice_room_strip'

/**
 * Used for the shared tag and for creating the logic, so that both are derived from the same
 * reading of the arguments.
 */
const argsOf = ({ args }: Route) => SkillCompanionListRouteArgs.tryParse(args)

/**
 * Sharing names the logic's class together with a tag made from the arguments, so lists opened
 * with different arguments can be told apart. Whatever the tag leaves out can't distinguish two
 * lists.
 */
export const skillCompanionListPage = definePage({
  share: (route) => ({
    as: SkillCompanionListLogic,
    tag: SkillCompanionListRouteArgs.controllerTag(argsOf(route)),
  }),
  create: (route) => new SkillCompanionListLogic(argsOf(route)),
  view: SkillCompanionListPage,
})

interface SkillCompanionListPageProps {
  readonly logic: SkillCompanionListLogic
}

function SkillCompanionListPage({ logic }: SkillCompanionListPageProps) {
  // The two are drawn separately: the strip depends just on there being rooms, so it can stand
  // above a busy, empty or error view as well.
  const { list, voiceRooms } = logic
  // Holds the element that scrolls, which belongs to the refresher and not to this component. It
  // is null until the refresher has handed it over, hence the virtual list gets a function that
  // looks it up when needed.
  const scroller = useRef<HTMLElement | null>(null)
  // While there are no companions, but a ring or an error, the list can neither be pulled nor continued.
  const isIdle = list.state === 'idle'
  return (
    <main class={css.page}>
      <CommonAppBar
        appBarKey="skill_companion_app_bar"
        backButtonKey="skill_companion_back_button"
        backButtonBackgroundColor="#fff"
        title={<span data-key="skill_companion_title">{logic.title}</span>}
        actions={
          <button
            type="button"
            class={css.filter}
            data-ink=""
            data-key="skill_companion_filter_button"
            onClick={() => void showSkillCompanionFilterSheet(logic)}
          >
            筛选
            <LineIcon path="m7 10 5 5 5-5" size={14} />
          </button>
        }
      />
      <div class={css.body}>
        <CommonEasyRefresh
          controller={list.refreshController}
          onRefresh={isIdle ? list.refresh : undefined}
          onLoad={isIdle ? list.loadMore : undefined}
          scrollerRef={(element) => {
            // Writing to the ref causes no render, which is fine because the virtual list reads it
            // through its function. Keeping the element in state would render the page once more.
            scroller.current = element
          }}
          dataKey="skill_companion_easy_refresh"
        >
          <div class={css.content} data-fills={!isIdle || undefined} data-key="skill_companion_scroll_view">
            {voiceRooms.length > 0 && (
              <SkillCompanionVoiceRoomStrip rooms={voiceRooms} onTap={logic.openVoiceRoom} />
            )}
            {getPageStateView(
              list,
              () => (
                <VirtualMasonry
                  items={list.items}
                  columns={1}
                  rowGap={10}
                  columnGap={0}
                  scroller={() => scroller.current}
                  estimateHeight={() => 100}
                  render={(companion) => (
                    <SkillCompanionCard
                      companion={companion}
                      onTap={() => void logic.openCompanion(companion)}
                    />
                  )}
                />
              ),
              {
                busyWidget: place('busy', <StateBusyWidget />),
                emptyWidget: place('empty', <StateEmptyWidget message="当前技能暂无陪玩师" />),
                errorWidget: place(
                  'error',
                  <StateErrorWidget
                    message={list.viewStateError?.message}
                    actionLabel="重新加载"
                    onPressed={() => void list.load()}
                  />,
                ),
              },
            )}
          </div>
        </CommonEasyRefresh>
      </div>
    </main>
  )
}

/**
 * Wraps a state's view in the shared layout class and gives it a key by state: busy becomes
 * skill_companion_busy_state.
 */
const place = (state: string, view: ComponentChild) => (
  <div class={css.state} data-key={`skill_companion_${state}_state`}>
    {view}
  </div>
)
