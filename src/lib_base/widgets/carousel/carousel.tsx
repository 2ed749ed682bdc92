import { effect, signal } from '@preact/signals'
import createEmbla from 'embla-carousel'
import type { ComponentChild } from 'preact'
import { useEffect, useRef } from 'preact/hooks'
import { followSight } from '../../../platform/motion/follow_sight'
import { prefersReducedMotion } from '../../../platform/motion/reduced_motion'
import css from './carousel.module.css'

export interface CarouselProps {
  /** They stay the same as long as the carousel lives. Two or more go round. */
  readonly slides: readonly ComponentChild[]
  /** How long a slide shows before the next one comes by itself. */
  readonly intervalMs: number
  /** Whether it may turn by itself now. What it reads is followed. */
  readonly mayTurn: () => boolean
  readonly onSelect: (index: number) => void
  readonly dataKey?: string
}

const turning = { duration: 300, easing: 'ease' }

/** Slides side by side, one at a time, moved by the finger or by themselves. */
export function Carousel({ slides, intervalMs, mayTurn, onSelect, dataKey }: CarouselProps) {
  const root = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (!root.current || slides.length < 2) return
    const isHeld = signal(false)
    const isSeen = signal(false)
    const embla = createEmbla(root.current, { loop: true, duration: 22 })
    embla
      .on('select', () => onSelect(embla.selectedScrollSnap()))
      .on('pointerDown', () => {
        isHeld.value = true
      })
      .on('pointerUp', () => {
        isHeld.value = false
      })
    // Only the browser moves the two slides, without a script for each frame.
    const turn = () => {
      const old = embla.selectedScrollSnap()
      embla.scrollNext(true)
      const next = embla.selectedScrollSnap()
      const move = (index: number, from: number) =>
        embla.slideNodes()[index]?.animate({ translate: [`${from * 100}%`, `${(from - 1) * 100}%`] }, turning)
      move(next, 1)
      move(old, next - old)
    }
    const leave = followSight(root.current, (isSeenNow) => {
      isSeen.value = isSeenNow
    })
    const stop = effect(() => {
      if (!isSeen.value || isHeld.value || !mayTurn() || prefersReducedMotion()) return
      const timer = setInterval(turn, intervalMs)
      return () => clearInterval(timer)
    })
    return () => {
      leave()
      stop()
      embla.destroy()
    }
  }, [])
  return (
    <div ref={root} class={css.carousel} data-key={dataKey}>
      <div class={css.slides}>
        {slides.map((slide, index) => (
          <div key={index} class={css.slide}>
            {slide}
          </div>
        ))}
      </div>
    </div>
  )
}
