import { useEffect, useRef } from 'preact/hooks'
import { logger } from '../../../lib_base/log/x_log'
import { playLottie } from '../../../platform/lottie/play_lottie'
import css from './live_room_tag.module.css'

interface LiveRoomTagProps {
  readonly text?: string
  readonly barsKey?: string
}

/** Marks the card of a voice room, with what goes on there if that is known. */
export function LiveRoomTag({ text = '语音厅', barsKey }: LiveRoomTagProps) {
  const bars = useRef<HTMLElement>(null)
  useEffect(() => {
    const onError = (error: unknown) => logger.warning(`语音房标签动画加载失败: ${error}`)
    return bars.current
      ? playLottie(bars.current, 'assets/home/tags/live_white.json', { loop: true, onError })
      : undefined
  }, [])
  return (
    <span class={css.tag}>
      <i ref={bars} class={css.bars} data-key={barsKey} />
      {text}
    </span>
  )
}
