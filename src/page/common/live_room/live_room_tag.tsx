import { effect, type ReadonlySignal } from '@preact/signals'
import { useEffect, useRef } from 'preact/hooks'
import { logger } from '../../../lib_base/log/x_log'
import { loadLottie } from '../../../platform/lottie/lottie_loader'
import css from './live_room_tag.module.css'

/** Marks the card of a voice room. Its bars move while they can be seen. */
export function LiveRoomTag({ isShown }: { isShown: ReadonlySignal<boolean> }) {
  const bars = useRef<HTMLElement>(null)
  useEffect(() => {
    let end: (() => void) | undefined
    let isGone = false
    const play = async () => {
      const movie = await loadLottie('assets/home/tags/live_white.json')
      if (isGone || !bars.current) return
      const playback = movie.play(bars.current, { loop: true })
      const stopFollowing = effect(() => playback.setPaused(!isShown.value))
      end = () => {
        stopFollowing()
        playback.end()
      }
    }
    play().catch((error) => logger.warning(`语音房标签动画加载失败: ${error}`))
    return () => {
      isGone = true
      end?.()
    }
  }, [isShown])
  return (
    <span class={css.tag}>
      <i ref={bars} class={css.bars} />
      语音厅
    </span>
  )
}
