import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { prefersReducedMotion } from '../../platform/motion/reduced_motion'
import css from './marquee_text.module.css'

interface MarqueeTextProps {
  readonly text: string
  readonly dataKey?: string
}

const gap = 28
const pointsPerSecond = 40
const waitMs = 900
const pauseMs = 500

/** One line that runs past again and again when it has too little room. */
export function MarqueeText({ text, dataKey }: MarqueeTextProps) {
  const room = useRef<HTMLSpanElement>(null)
  const words = useRef<HTMLSpanElement>(null)
  const track = useRef<HTMLSpanElement>(null)
  /** How wide the words are when they don't fit; 0 when they do. */
  const [excess, setExcess] = useState(0)
  useLayoutEffect(() => {
    const [frame, line] = [room.current, words.current]
    if (!frame || !line) return
    const measure = () => {
      const isLong = line.offsetWidth > frame.clientWidth + 1 && !prefersReducedMotion()
      setExcess(isLong ? line.offsetWidth : 0)
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(frame)
    return () => observer.disconnect()
  }, [text])
  useLayoutEffect(() => {
    if (excess === 0) return
    // After this way the second copy stands where the first one began.
    const way = excess + gap
    const travelMs = Math.min(12_000, Math.max(2200, (way / pointsPerSecond) * 1000))
    const end = { transform: `translateX(${-way}px)` }
    const run = track.current?.animate(
      [{ transform: 'none' }, { ...end, offset: travelMs / (travelMs + pauseMs) }, end],
      { delay: waitMs, duration: travelMs + pauseMs, iterations: Infinity },
    )
    return () => run?.cancel()
  }, [excess, text])
  return (
    <span ref={room} class={css.room} data-key={dataKey} data-runs={excess > 0 || undefined}>
      <span ref={track} class={css.track} style={{ gap: `${gap}px` }}>
        <span ref={words}>{text}</span>
        {excess > 0 && <span aria-hidden="true">{text}</span>}
      </span>
    </span>
  )
}
