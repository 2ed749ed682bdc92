/*
 * Draws the feed's title and reports two taps that come less than 300 ms apart. The time of the
 * last tap is kept in a ref, since it has no effect on what is drawn.
 */
import { useRef } from 'preact/hooks'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import css from './home_feed_view.module.css'

const doubleTapMs = 300

/** The feed's title. It stays at the top while the feed scrolls below it. */
export function HomeHotRecommendHeader({ onDoubleTap }: { onDoubleTap: () => void }) {
  // Minus infinity makes the distance to the first tap infinite, so that tap is never taken for a
  // second one.
  const tappedAt = useRef(Number.NEGATIVE_INFINITY)
  const tap = ({ timeStamp }: Event) => {
    const isDouble = timeStamp - tappedAt.current < doubleTapMs
    // Forgotten after a double tap, so a third quick tap starts a new pair: taps at 0, 200 and 350
    // ms call `onDoubleTap` once, at 200.
    tappedAt.current = isDouble ? Number.NEGATIVE_INFINITY : timeStamp
    if (isDouble) onDoubleTap()
  }
  return (
    <div class={css.sticky} data-key="home_hot_recommend_sticky_header" onClick={tap}>
      <LoadImage url="assets/home/cards/hot-recommend-badge.png" width={18} height={18} />
      <h2 class={css.title} data-key="home_hot_recommend_title">
        热门推荐
      </h2>
    </div>
  )
}
