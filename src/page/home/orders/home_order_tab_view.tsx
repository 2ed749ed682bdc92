/*
 * Shows the user's invite orders in two sections, ongoing and completed, with a button to create a
 * new one. InviteSections reports which section is shown, and the logic owns a paged list for
 * each. The completed section stays an empty pane until the logic wants it; after that the list's
 * state decides between cards, the empty view and the error view. Coming back into view makes the
 * logic look again.
 */
import { useLayoutEffect } from 'preact/hooks'
import type { PagedList } from '../../../lib_base/controller/paged_list'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { StateEmptyWidget, StateErrorWidget } from '../../../lib_base/widgets/state/view_state_widget'
import { HomeInviteOrderTabLogic } from '../../../logic/home/home_invite_order_tab_logic'
import type { InviteOrderSummaryResp } from '../../../model/invite_order/invite_order_models'
import { type InviteSection, InviteSections } from '../../common/invite_order/invite_sections'
import { CommonEasyRefresh } from '../../common/list/common_easy_refresh'
import css from './home_order_tab_view.module.css'
import { CompletedInviteOrderCard, OngoingInviteOrderCard } from './invite_order_card'

/**
 * Evaluated at module load, before the view's definition further down, so the view must stay a
 * hoisted function declaration.
 */
export const homeOrderTabView = definePage({
  // A factory, so no logic is built merely by importing this module.
  create: () => new HomeInviteOrderTabLogic(),
  view: HomeOrderTabView,
})

interface HomeOrderTabViewProps {
  readonly logic: HomeInviteOrderTabLogic
  readonly route: Route
}

/**
 * Keyed by section name, so the text is found with the same value that picks the list.
 */
const emptyTexts = { ongoing: '还没有进行中的约单', completed: '还没有已完成的约单' }

function HomeOrderTabView({ logic, route }: HomeOrderTabViewProps) {
  const { isVisible } = route
  // Depends on visibility alone: it runs on the first render and on each change, and acts just
  // when the tab is visible. Drawing again while it stays visible does not trigger another look.
  useLayoutEffect(() => {
    if (isVisible) logic.lookAgain()
  }, [isVisible])
  return (
    <main class={css.page} data-key="home_order_tab_view">
      <InviteSections
        keyPrefix="home_order"
        onShow={(section) => logic.show(section)}
        render={(section) => <Section key={section} logic={logic} section={section} />}
      />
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

interface SectionProps extends Pick<HomeOrderTabViewProps, 'logic'> {
  readonly section: InviteSection
}

/**
 * Both sections go through this one function, and the section name picks the list, the card, the
 * texts and the keys. It calls no hooks, which is why the early return below needs no care about
 * hook order.
 */
function Section({ logic, section }: SectionProps) {
  // The section name is the index into the logic's lists, so the two sets of names must stay in
  // step.
  const list: PagedList<InviteOrderSummaryResp> = logic.sections[section]
  // The capital letter matters: JSX takes a lower-case name for an HTML tag, not for a component
  // held in a variable.
  const Card = section === 'ongoing' ? OngoingInviteOrderCard : CompletedInviteOrderCard
  // Shared by the empty and error views. Pulling down goes through list.refresh instead, which is
  // handed over as a bare function and must work without its object.
  const reload = () => void list.load()
  // Nothing is drawn, and no ring turns, before the user first looks at the finished orders.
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
            scrollKey={`home_order_scroll_view_${section}`}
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
