import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { prefersReducedMotion } from '../../../platform/motion/reduced_motion'
import css from './live_room_entry_banner_view.module.css'

interface LiveRoomEntryWelcomeTextProps {
  readonly text: string
  readonly enableMarquee?: boolean
  readonly textKey: string
  readonly marqueeKey: string
}

const waitMs = 450
/** A banner ends in a tip, and words that run stop before it. */
const tipWidth = 18
const pointsPerSecond = 42

/** One line. One that is a little too long is written smaller; one that is much too long runs past once. */
export function LiveRoomEntryWelcomeText(props: LiveRoomEntryWelcomeTextProps) {
  const { text, enableMarquee, textKey, marqueeKey } = props
  const box = useRef<HTMLDivElement>(null)
  const words = useRef<HTMLSpanElement>(null)
  const [fit, setFit] = useState<'whole' | 'nearly' | 'runs' | 'cut'>('whole')
  useLayoutEffect(() => {
    const room = box.current?.clientWidth ?? 0
    const excess = (words.current?.offsetWidth ?? 0) - room
    const isMinor = excess <= Math.min(36, Math.max(18, room * 0.12))
    const canRun = enableMarquee && !prefersReducedMotion()
    setFit(excess <= 1 ? 'whole' : isMinor ? 'nearly' : canRun ? 'runs' : 'cut')
    if (excess <= 1 || isMinor || !canRun) return
    const duration = Math.min(2600, Math.max(900, (excess / pointsPerSecond) * 1000))
    const run = words.current?.animate([{}, { transform: `translateX(${-excess - tipWidth}px)` }], {
      delay: waitMs,
      duration,
      fill: 'forwards',
    })
    return () => run?.cancel()
  }, [])
  return (
    <div ref={box} class={css.text} data-fit={fit} data-key={fit === 'runs' ? marqueeKey : undefined}>
      <span ref={words} data-key={textKey}>
        {text}
      </span>
    </div>
  )
}
