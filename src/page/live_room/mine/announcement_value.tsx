/*
 * Measures the text after layout and, if it overflows, slides it left in an endless loop.
 */
import { useLayoutEffect, useRef } from 'preact/hooks'
import { useUnsaved } from '../../../lib_base/widgets/text_field/use_unsaved'
import { prefersReducedMotion } from '../../../platform/motion/reduced_motion'
import css from './announcement_value.module.css'

/**
 * Shorter than the later waits, so the first run starts sooner.
 */
const firstWaitMs = 450
const waitMs = 700

/** One line. When it is too long, it runs past again and again. */
export function AnnouncementValue({ text }: { readonly text: string }) {
  const box = useRef<HTMLSpanElement>(null)
  useLayoutEffect(() => {
    const line = box.current
    const excess = line ? line.scrollWidth - line.clientWidth : 0
    if (!line || excess <= 0 || prefersReducedMotion()) return
    // 28 ms a pixel within limits: 100 px of excess take 2800 ms, 20 px the minimum of 1800.
    const runMs = Math.min(5_600, Math.max(1_800, excess * 28))
    const duration = waitMs + runMs
    line.dataset.runs = ''
    // The negative delay starts 250 ms into the 700 ms wait, leaving 450.
    const run = line.firstElementChild?.animate(
      [{}, { transform: 'none', offset: waitMs / duration }, { transform: `translateX(${-excess}px)` }],
      { duration, delay: firstWaitMs - waitMs, iterations: Number.POSITIVE_INFINITY },
    )
    // Runs before the next text is measured and on unmount.
    return () => {
      run?.cancel()
      delete line.dataset.runs
    }
  }, [text])
  return (
    <span
      ref={box}
      class={css.value}
      data-empty={text === '' || undefined}
      data-unsaved={useUnsaved(text)}
      data-key="live_room_setting_announcement_value"
    >
      <span>{text || '未设置'}</span>
    </span>
  )
}
