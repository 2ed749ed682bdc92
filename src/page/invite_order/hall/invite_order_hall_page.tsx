/*
 * Shows the order hall as two pages over one kind of logic: a full page with an app bar, and a tab
 * view whose sections hold either the same list or an empty state. Both entries build their logic
 * with the same `create` and have it look again when their route comes into view. List, empty
 * state and error state are all fed by `logic.list`, and a tapped card goes to `logic.openDetail`.
 */
import { useLayoutEffect } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { VirtualMasonry } from '../../../lib_base/widgets/list/virtual_masonry'
import { getPageStateView, type PageStateOptions } from '../../../lib_base/widgets/state/page_state_view'
import { StateEmptyWidget } from '../../../lib_base/widgets/state/view_state_widget'
import { InviteOrderHallLogic } from '../../../logic/invite_order/invite_order_hall_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { InviteSections } from '../../common/invite_order/invite_sections'
import { PagedListView } from '../../common/list/paged_list_view'
import { HallCard } from './hall_card'
import css from './invite_order_hall_page.module.css'

interface HallProps {
  readonly logic: InviteOrderHallLogic
}

interface HallPageProps extends HallProps {
  readonly route: Route
}

const create = () => new InviteOrderHallLogic()

export const inviteOrderHallPage = definePage({
  create,
  view: ({ logic, route }: HallPageProps) => {
    useLookAgain(logic, route)
    return (
      <main class={css.page} data-key="invite_order_hall_page">
        <CommonAppBar title="约单大厅" backButtonBackgroundColor="#fff" />
        <section class={css.body}>
          <Hall logic={logic} />
        </section>
      </main>
    )
  },
})

/** The hall in the place of the player's own orders, for who acts as a companion. */
export const inviteOrderHallTab = definePage({
  create,
  view: ({ logic, route }: HallPageProps) => {
    useLookAgain(logic, route)
    return (
      <main class={css.page} data-in-home="" data-key="invite_order_hall_tab_view">
        <InviteSections
          keyPrefix="invite_order_hall"
          render={(section) => (
            <section key={section} class={css.body}>
              {section === 'ongoing' ? <Hall logic={logic} /> : <Finished logic={logic} />}
            </section>
          )}
        />
      </main>
    )
  },
})

/**
 * The layout effect runs after the first render and again when `isVisible` changes, before the
 * browser paints. Going from hidden to visible calls `lookAgain` once; going from visible to
 * hidden runs the effect but does nothing. Other rerenders don't ask again.
 */
function useLookAgain(logic: InviteOrderHallLogic, { isVisible }: Route): void {
  useLayoutEffect(() => {
    if (isVisible) logic.lookAgain()
  }, [isVisible])
}

/**
 * Used by both the list and the finished tab, so their texts and retries stay alike. A tap on the
 * empty state and one on the error state both start the same `list.load()`.
 */
const optionsFor = ({ list }: InviteOrderHallLogic): PageStateOptions => ({
  emptyMessage: '暂无数据',
  emptyOnPressed: () => void list.load(),
  errorActionLabel: '点击重试',
  errorOnPressed: () => void list.load(),
})

/**
 * The scroller that `PagedListView` hands to its child is passed on to `VirtualMasonry`, so paging
 * and the drawing of rows follow the same scrolling. With one column there is nothing for
 * `columnGap` to part, hence the 0.
 */
const Hall = ({ logic }: HallProps) => (
  <PagedListView
    list={logic.list}
    canRefresh
    states={optionsFor(logic)}
    loadAhead={160}
    footerTexts={{
      dragText: '上滑加载更多',
      runningText: '加载中...',
      noMoreText: '没有更多约单',
      failedText: '上滑加载更多',
    }}
    dataKey="invite_order_hall_list"
  >
    {(scroller) => (
      <div class={css.cards}>
        <VirtualMasonry
          items={logic.list.items}
          columns={1}
          rowGap={10}
          columnGap={0}
          scroller={scroller}
          estimateHeight={() => 260}
          render={(row) => <HallCard row={row} user={logic.user} onTap={() => void logic.openDetail(row)} />}
        />
      </div>
    )}
  </PagedListView>
)

/** The tab of finished orders is always empty: orders leave the hall when they are finished. */
const Finished = ({ logic }: HallProps) => {
  // The state comes from the shared list, but the content builder ignores its items: with five
  // orders in the hall, this tab still shows the empty message.
  const options = optionsFor(logic)
  return getPageStateView(
    logic.list,
    () => <StateEmptyWidget message={options.emptyMessage} onPressed={options.emptyOnPressed} />,
    options,
  )
}
