/*
 * Holds the home screen's tabs on top of each other, with the navigation bar over them. The tab
 * index lives in HomeLogic: the route's initialTab and taps on the bar both go through switchTab,
 * and the page redraws from tabIndex. A tab builds its content when it first comes to the front,
 * then keeps it.
 */
import { computed } from '@preact/signals'
import type { ComponentChild } from 'preact'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { registry } from '../../lib_base/controller/registry'
import { definePage } from '../../lib_base/routers/page_entry'
import type { Route } from '../../lib_base/routers/route'
import { asMap, readOptionalWhole } from '../../lib_base/util/record_reader'
import { HomeLogic } from '../../logic/home/home_logic'
import { ImSessionManager } from '../../manager/im/im_session_manager'
import { openAppActionLink } from '../../routers/app_link_navigation'
import { HomeBottomNavigationBar } from './home_bottom_navigation_bar'
import css from './home_page.module.css'
import { type HomeTabItem, homeTabs, orderTab } from './home_tabs'

export const homePage = definePage({
  share: () => ({ as: HomeLogic }),
  create: () => new HomeLogic({ openLink: openAppActionLink }),
  view: HomePage,
})

interface HomePageProps {
  readonly logic: HomeLogic
  readonly route: Route
}

function HomePage({ logic, route }: HomePageProps) {
  // Runs once, before the browser paints. With the empty list a later redraw can't send the user
  // back to the tab the route asked for.
  useLayoutEffect(() => {
    const tab = readOptionalWhole(asMap(route.args).initialTab)
    // The check is against undefined because 0 is a valid tab. An index outside the list finds no
    // entry and is ignored.
    if (tab !== undefined && homeTabs[tab]) logic.switchTab(tab)
  }, [])
  // When false it becomes undefined below, which leaves the attribute out instead of writing it as
  // false.
  const isHall = logic.tabIndex === orderTab && logic.showsOrderHall
  return (
    <main class={css.page} data-key="home_page" data-hall={isHall || undefined}>
      {homeTabs.map((tab, index) => (
        <Tab key={tab.label} home={logic} route={route} tab={tab} index={index} />
      ))}
      <HomeBottomNavigationBar
        currentIndex={logic.tabIndex}
        chatUnreadCount={registry.find(ImSessionManager).chatUnreadCount}
        onTap={(index) => logic.switchTab(index)}
      />
    </main>
  )
}

interface TabProps {
  readonly home: HomeLogic
  readonly route: Route
  readonly tab: HomeTabItem
  readonly index: number
}

/** Empty until it is first visited; from then on its view stays, hidden while another tab shows. */
function Tab({ home, route, tab, index }: TabProps) {
  const isCurrent = home.tabIndex === index
  // Made once, so the content gets the same signal for as long as it lives. It holds the index,
  // logic and route of the first drawing, so these must not change for a mounted tab.
  const [isShown] = useState(() => computed(() => home.tabIndex === index && route.isVisible))
  // The same element at every drawing: switching tabs draws none of them again.
  const content = useRef<ComponentChild>(null)
  if (isCurrent) content.current ??= <tab.view home={home} isShown={isShown} />
  return (
    <section class={css.tab} data-hidden={!isCurrent || undefined} inert={!isCurrent}>
      {content.current}
    </section>
  )
}
