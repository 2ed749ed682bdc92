/*
 * Shows invite orders on two swipeable pages, ongoing and completed, under a row of tabs, with a
 * button to create an order. A tap on a tab and a turn of the pager meet in one function, which
 * marks the tab and tells the logic which section is shown. The logic holds the two lists and the
 * flag that keeps the completed page blank until it is wanted. Each page then draws cards, an
 * empty view or an error view from its list's state.
 */
import { useLayoutEffect, useState } from 'preact/hooks'
import type { PagedList } from '../../../lib_base/controller/paged_list'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { PageScroll } from '../../../lib_base/widgets/pager/page_scroll'
import { SnapPager } from '../../../lib_base/widgets/pager/snap_pager'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { StateEmptyWidget, StateErrorWidget } from '../../../lib_base/widgets/state/view_state_widget'
import {
  HomeInviteOrderTabLogic,
  type HomeOrderTabSection,
} from '../../../logic/home/home_invite_order_tab_logic'
import type { InviteOrderSummaryResp } from '../../../model/invite_order/invite_order_models'
import { CommonTextIndicator } from '../../common/bars/common_text_indicator'
import { CommonEasyRefresh } from '../../common/list/common_easy_refresh'
import { CompletedInviteOrderCard, OngoingInviteOrderCard } from './invite_order_card'
import css from './order_tab_page.module.css'

/**
 * The view is named here before its definition is reached. Function hoisting makes that work at
 * module load, so it cannot become a const arrow in its present place.
 */
export const orderTabPage = definePage({
  create: () => new HomeInviteOrderTabLogic(),
  view: OrderTabPage,
})

interface OrderTabPageProps {
  readonly logic: HomeInviteOrderTabLogic
  readonly route: Route
}

/**
 * The order here is the page order: tabs and panes are both mapped from this array, and a page
 * number is an index into it. Page 0 is 'ongoing' and page 1 is 'completed'.
 */
const sections: readonly HomeOrderTabSection[] = ['ongoing', 'completed']
/**
 * Also part of the tab indicator's data-key, so rewording a label changes that key.
 */
const labels = { ongoing: '进行中的约单', completed: '已完成的约单' }
const emptyTexts = { ongoing: '还没有进行中的约单', completed: '还没有已完成的约单' }

function OrderTabPage({ logic, route }: OrderTabPageProps) {
  const { isVisible } = route
  // The dependency is visibility alone, so swiping between the two pages does not run this again.
  useLayoutEffect(() => {
    if (isVisible) logic.lookAgain()
  }, [isVisible])
  // Starts on the same section as page 0 of the pager below; the two starting values have to
  // agree.
  const [shown, setShown] = useState<HomeOrderTabSection>('ongoing')
  // The single way to change section. It updates both the local mark on the tabs and the logic, so
  // neither can be told without the other.
  const show = (section: HomeOrderTabSection) => {
    setShown(section)
    logic.show(section)
  }
  // The initialiser runs once, so one scroll object lives as long as the page. Its callback keeps
  // the `show` of the first render, which still works later because a state setter stays the same
  // between renders; the logic it calls is the one from that render. An index outside the array
  // falls back to 'ongoing'.
  const [pages] = useState(() => new PageScroll(0, { onTurn: (at) => show(sections[at] ?? 'ongoing') }))
  return (
    <main class={css.page} data-key="home_order_tab_view">
      <nav class={css.tabs} role="tablist" data-key="home_order_tab_bar">
        {sections.map((section, at) => (
          <button
            key={section}
            type="button"
            class={css.tab}
            role="tab"
            aria-selected={section === shown}
            data-key={`home_order_tab_${section}`}
            onClick={() => {
              // A tap on the tab already shown ends here, without a call to the logic or a move of
              // the pager.
              if (section === shown) return
              // Comes before the move, so the tab is marked and the logic informed without waiting
              // for the pager to arrive.
              show(section)
              // Uses the tab's own index: tapping '已完成的约单' while on the first page goes to page 1.
              pages.goTo(at, 220)
            }}
          >
            <CommonTextIndicator
              text={labels[section]}
              indicatorKey={`home_order_tab_indicator_${labels[section]}`}
              gap={3}
              indicatorWidth={20}
              indicatorHeight={3}
              indicatorBackground="var(--brand-gradient)"
              selected={section === shown}
              animated
            />
          </button>
        ))}
      </nav>
      <SnapPager scroll={pages} class={css.panes} dataKey="home_order_page_view">
        {sections.map((section) => (
          <Section key={section} logic={logic} section={section} />
        ))}
      </SnapPager>
      <XButton
        variant="primaryGradient"
        class={css.create}
        dataKey="home_order_primary_button"
        text="我要约单"
        textStyle={{ fontSize: '16px' }}
        borderRadius={28}
        icon={
          <svg class={css.plus} viewBox="0 0 24 24" aria-hidden="true">
            <path d="M12 7.5v9M7.5 12h9" />
          </svg>
        }
        onPressed={() => void logic.openCreate()}
      />
    </main>
  )
}

/**
 * Takes just the logic from the page's props; the route stays with the page, which alone watches
 * visibility.
 */
interface SectionProps extends Pick<OrderTabPageProps, 'logic'> {
  readonly section: HomeOrderTabSection
}

/**
 * Both panes are mounted side by side in the pager, so this runs for the page out of sight as
 * well. That is why the completed pane must hold back by itself.
 */
function Section({ logic, section }: SectionProps) {
  const list: PagedList<InviteOrderSummaryResp> = logic.sections[section]
  // Both cards accept the same props, which lets the list below draw either through one variable.
  const Card = section === 'ongoing' ? OngoingInviteOrderCard : CompletedInviteOrderCard
  // Loads the list anew from the empty or error view. The pull gesture has its own path through
  // list.refresh and the refresh controller.
  const reload = () => void list.load()
  // Nothing moves where nobody has looked yet.
  if (section === 'completed' && !logic.wantsCompleted) return <section class={css.pane} />
  return (
    <section
      class={css.pane}
      data-key={`home_order_page_${section}`}
      data-fills={list.state !== 'idle' || undefined}
    >
      {getPageStateView(
        list,
        () => (
          <CommonEasyRefresh
            controller={list.refreshController}
            onRefresh={list.refresh}
            dataKey={`home_order_refresh_${section}`}
          >
            <div class={css.cards} data-key={`home_order_${section}_list`}>
              {list.items.map((order) => (
                <Card
                  key={order.id}
                  order={order}
                  user={logic.user}
                  onTap={() => void logic.openDetail(order)}
                />
              ))}
            </div>
          </CommonEasyRefresh>
        ),
        {
          emptyWidget: (
            <div data-key={`home_order_empty_${section}`}>
              <StateEmptyWidget message={emptyTexts[section]} onPressed={reload} />
            </div>
          ),
          errorWidget: (
            <div data-key={`home_order_error_${section}`}>
              <StateErrorWidget
                message={list.viewStateError?.message}
                actionLabel="重新加载"
                onPressed={reload}
              />
            </div>
          ),
        },
      )}
    </section>
  )
}
