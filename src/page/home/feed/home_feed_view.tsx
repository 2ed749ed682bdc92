/*
 * Shows the home feed: a header, a title and a grid of cards in one scrolling list. Cards and
 * loading come from `home.feed`: a refresh calls `refreshHomeContent`, and reaching for more calls
 * `loadMoreFeed`. The list's element is kept in a ref that the title's double tap and the grid
 * both read. Scrolling is reported to one FeedMotion, which the cards ask whether they may move.
 */
import { untracked, useSignalEffect } from '@preact/signals'
import { useRef, useState } from 'preact/hooks'
import { scrollToStart } from '../../../lib_base/widgets/list/scroll_to_start'
import { VirtualMasonry } from '../../../lib_base/widgets/list/virtual_masonry'
import { StateEmptyWidget, StateErrorWidget } from '../../../lib_base/widgets/state/view_state_widget'
import type { HomeFeedLogic } from '../../../logic/home/home_feed_logic'
import { CommonEasyRefresh } from '../../common/list/common_easy_refresh'
import { HomeHeader } from '../header/home_header'
import type { HomeTabProps } from '../home_tabs'
import { FeedMotion } from './feed_motion'
import css from './home_feed_view.module.css'
import { HomeHotRecommendHeader } from './home_hot_recommend_header'
import { estimateCardHeight, HomeRecommendCard } from './home_recommend_card'

/** How far ahead the next page is loaded: it is usually there before the end is seen. */
const loadAhead = 800

/** The first tab: the header, and below it recommendations without end. */
export function HomeFeedView({ home, isShown }: HomeTabProps) {
  const { feed } = home
  // Null until the list is in the document. The grid therefore gets a function that reads it
  // later, not the value at the time of drawing.
  const list = useRef<HTMLElement | null>(null)
  // The function form makes one FeedMotion for as long as the view is mounted. A new one on each
  // render would lose the scrolling flag and its running timer.
  const [motion] = useState(() => new FeedMotion(isShown))
  // A bad line may have kept the skills away.
  useSignalEffect(() => {
    // Runs each time the tab comes into view. Without `untracked`, signals read by
    // `loadCategories` would become dependencies, and a change in one of them would start the
    // loading again.
    if (isShown.value) untracked(() => void home.top.loadCategories())
  })
  // Scroll events don't bubble, so the outer element listens in the capture phase to hear the list
  // inside it. `onLoad` stays undefined while there are no cards, so a further page can't be asked
  // for before the first is there.
  return (
    <div class={css.feed} onScrollCapture={motion.scrolled}>
      <CommonEasyRefresh
        controller={feed.refreshController}
        onRefresh={feed.refreshHomeContent}
        onLoad={feed.cards.length > 0 ? feed.loadMoreFeed : undefined}
        loadAhead={loadAhead}
        loadFailedText={feed.lastLoadFailedMessage}
        scrollerRef={(element) => {
          list.current = element
        }}
        dataKey="home_feed_list"
      >
        <HomeHeader home={home} />
        <HomeHotRecommendHeader onDoubleTap={() => scrollToStart(list.current)} />
        <Grid feed={feed} motion={motion} list={() => list.current} />
      </CommonEasyRefresh>
    </div>
  )
}

interface GridProps {
  readonly feed: HomeFeedLogic
  readonly motion: FeedMotion
  readonly list: () => HTMLElement | null
}

const Grid = ({ feed, motion, list }: GridProps) => (
  <div class={css.grid}>
    {feed.cards.length === 0 ? (
      <NoCards feed={feed} />
    ) : (
      <VirtualMasonry
        items={feed.rows}
        columns={2}
        rowGap={14}
        columnGap={15}
        scroller={list}
        estimateHeight={({ card }, width) => estimateCardHeight(card, width)}
        render={({ card }) => <HomeRecommendCard card={card} motion={motion} />}
        dataKey="home_recommend_grid_2"
      />
    )}
  </div>
)

/**
 * Tells three cases apart by the controller's footer: nothing to come, a failure, and anything
 * else, which counts as loading and shows four blank places. The retry goes through the controller
 * with the same function that a pull uses.
 */
function NoCards({ feed }: { feed: HomeFeedLogic }) {
  const { refreshController, lastLoadFailedMessage } = feed
  if (refreshController.footer === 'noMore') return <StateEmptyWidget />
  if (refreshController.footer === 'fail') {
    return (
      <StateErrorWidget
        message={lastLoadFailedMessage}
        actionLabel="重新加载"
        onPressed={() => refreshController.refresh(feed.refreshHomeContent)}
      />
    )
  }
  return (
    <div class={css.places} data-key="home_feed_loading">
      <i />
      <i />
      <i />
      <i />
    </div>
  )
}
