/*
 * Shows the boards as pages to swipe through, with tabs above that mark the one in front.
 * LeaderboardLogic holds the selected index, and PageScroll holds the position on screen. A swipe
 * goes from the scroll to the logic through onTurn, and a tap sets the logic first and then moves
 * the scroll. The position in between goes straight into a CSS variable, so the page isn't redrawn
 * while it moves.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { AppSystemUiRegion } from '../../../lib_base/widgets/basic/app_system_ui_region'
import { Tab, Tabs } from '../../../lib_base/widgets/basic/choices'
import { PageScroll } from '../../../lib_base/widgets/pager/page_scroll'
import { SnapPager } from '../../../lib_base/widgets/pager/snap_pager'
import { LeaderboardLogic } from '../../../logic/home/leaderboard/leaderboard_logic'
import { leaderboardNames } from '../../../model/home/leaderboard_boards'
import { LeaderboardRouteArgs } from '../../../model/home/leaderboard_models'
import { lightIcons } from '../../../platform/system_bars/system_bars'
import { CommonAppBarBackButton } from '../../common/bars/common_app_bar'
import { LeaderboardCategoryPage } from './leaderboard_category_page'
import css from './leaderboard_page.module.css'

/**
 * The raw route args are turned into LeaderboardRouteArgs before the logic sees them, so the views
 * below read the preset and labels from logic.args.
 */
export const leaderboardPage = definePage({
  create: ({ args }) => new LeaderboardLogic(LeaderboardRouteArgs.fromRaw(args)),
  view: LeaderboardPage,
})

interface LeaderboardPageProps {
  readonly logic: LeaderboardLogic
  readonly route: Route
}

/** A board a page, side by side. A voice room shows its own in a sheet. */
function LeaderboardPage({ logic, route }: LeaderboardPageProps) {
  // The index counts in the order of categories, which the pages and the tabs share. Both lists
  // must be drawn from it, or a tab would open the wrong board.
  const { categories, selectedIndex, args } = logic
  const isRoom = args.preset === 'liveRoom'
  const tabs = useRef<HTMLDivElement>(null)
  // The function given to useState runs at the first drawing alone, so one scroll lasts as long as
  // the page. A new one at each redraw would lose the position.
  const [pages] = useState(() => {
    // The mark and the names follow the finger without redrawing anything.
    const follow = (place: number) => tabs.current?.style.setProperty('--place', String(place))
    // selectedIndex is just the starting place here; later changes reach the scroll through goTo.
    // switchCategory is passed as a bare function and must work without its object.
    const scroll: PageScroll = new PageScroll(selectedIndex, {
      onMove: follow,
      onTurn: logic.switchCategory,
    })
    return scroll
  })
  // Sets the mark's place before the first paint, when no move has reported one yet. It is left
  // out of the style given to Tabs, as a redraw after a tap would otherwise put the mark at its
  // goal at once, ahead of the moving pages.
  useLayoutEffect(() => tabs.current?.style.setProperty('--place', String(selectedIndex)), [])
  return (
    <AppSystemUiRegion style={lightIcons}>
      <main
        class={css.page}
        data-room={isRoom || undefined}
        data-key={isRoom ? 'leaderboard_fixed_viewport' : 'leaderboard_scroll_view'}
      >
        <SnapPager scroll={pages} class={css.pages} dataKey="leaderboard_category_page_view">
          {categories.map((category, index) => (
            <LeaderboardCategoryPage
              key={category.type}
              logic={logic}
              category={category}
              index={index}
              isCurrent={index === selectedIndex}
            />
          ))}
        </SnapPager>
        <div class={css.top}>
          <CommonAppBarBackButton
            dataKey="leaderboard_back_button"
            backgroundColor="#00000033"
            iconColor="#fff"
            onTap={() => route.back()}
          />
          <Tabs ref={tabs} class={css.tabs} style={{ '--count': categories.length }}>
            {categories.map(({ type }, index) => (
              <Tab
                key={type}
                class={css.tab}
                isSelected={index === selectedIndex}
                data-key={`leaderboard_category_tab_${leaderboardNames[type]}`}
                style={{ '--at': index }}
                onClick={() => {
                  // Selecting first lets the tab and the board in front change at the tap, without
                  // waiting for the pages to arrive.
                  logic.switchCategory(index)
                  pages.goTo(index, 260)
                }}
              >
                {leaderboardNames[type]}
              </Tab>
            ))}
            <i class={css.mark} />
          </Tabs>
        </div>
      </main>
    </AppSystemUiRegion>
  )
}
