/*
 * Shows the party tab: a paged, refreshable list of voice rooms under a title. The logic owns the
 * room list and opens a room on a tap, while the list's state decides whether the cards or the
 * busy, empty or error view is drawn. The title is part of the scrolling content and also of each
 * state view, so it is there in all of them. When the tab becomes visible the logic is asked to
 * look again.
 */
import type { ComponentChild } from 'preact'
import { useLayoutEffect } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { VirtualMasonry } from '../../../lib_base/widgets/list/virtual_masonry'
import {
  StateBusyWidget,
  StateEmptyWidget,
  StateErrorWidget,
} from '../../../lib_base/widgets/state/view_state_widget'
import { HomePartyQueueLogic } from '../../../logic/home/home_party_queue_logic'
import { CommonPrimaryTabHeader } from '../../common/bars/common_text_indicator'
import { PagedListView } from '../../common/list/paged_list_view'
import css from './home_party_queue_view.module.css'
import { PartyQueueRoomCard } from './party_queue_room_card'

/**
 * Names a view defined further down, which relies on that view being a hoisted function
 * declaration.
 */
export const homePartyQueueView = definePage({
  create: () => new HomePartyQueueLogic(),
  view: HomePartyQueueView,
})

interface HomePartyQueueViewProps {
  readonly logic: HomePartyQueueLogic
  readonly route: Route
}

function HomePartyQueueView({ logic, route }: HomePartyQueueViewProps) {
  const { rooms } = logic
  const { isVisible } = route
  // Acts on becoming visible, including a first render that is already visible; turning hidden
  // does nothing.
  useLayoutEffect(() => {
    if (isVisible) logic.lookAgain()
  }, [isVisible])
  // Shared by the empty and error views. The scroller that PagedListView passes to its child goes
  // on to VirtualMasonry, so the cards follow the same scroll as the title above them.
  const reload = () => void rooms.load()
  return (
    <main class={css.page}>
      <PagedListView
        list={rooms}
        canRefresh
        loadFailedText={rooms.errorMessage}
        headerColor="#18d35c"
        dataKey="party_queue_easy_refresh"
        states={{
          busyWidget: place('busy', <StateBusyWidget />),
          emptyWidget: place('empty', <StateEmptyWidget message="暂无开播中的语音房" onPressed={reload} />),
          errorWidget: place(
            'error',
            <StateErrorWidget
              message={rooms.viewStateError?.message}
              actionLabel="重试"
              onPressed={reload}
            />,
          ),
        }}
      >
        {(scroller) => (
          <div class={css.list} data-key="party_queue_list">
            <Header />
            <VirtualMasonry
              items={rooms.items}
              columns={1}
              rowGap={15}
              columnGap={0}
              scroller={scroller}
              estimateHeight={() => 101}
              render={(room) => <PartyQueueRoomCard room={room} onTap={() => void logic.openRoom(room)} />}
            />
          </div>
        )}
      </PagedListView>
    </main>
  )
}

/**
 * Scrolls away with the rooms, since it is the first child inside the list.
 */
const Header = () => (
  <div class={css.header}>
    <CommonPrimaryTabHeader
      text="派对"
      textKey="party_queue_title"
      indicatorKey="party_queue_title_indicator"
    />
  </div>
)

/**
 * A plain function called during render, not a component. The state name goes into the key: 'busy'
 * gives party_queue_busy_state.
 */
const place = (state: string, view: ComponentChild) => (
  <div class={css.state} data-key={`party_queue_${state}_state`}>
    <Header />
    <div class={css.middle}>{view}</div>
  </div>
)
