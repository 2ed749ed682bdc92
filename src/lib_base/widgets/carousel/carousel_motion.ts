import { effect, signal } from '@preact/signals'
import createEmbla from 'embla-carousel'
import { followSight } from '../../../platform/motion/follow_sight'
import { prefersReducedMotion } from '../../../platform/motion/reduced_motion'
import type { CarouselProps } from './carousel'

const turning = { duration: 300, easing: 'ease' }

/** Lets the finger move a carousel's slides, and the clock. The result ends it. */
export function moveCarousel(
  root: HTMLElement,
  { intervalMs, mayTurn, onSelect }: Pick<CarouselProps, 'intervalMs' | 'mayTurn' | 'onSelect'>,
): () => void {
  const isHeld = signal(false)
  const isSeen = signal(false)
  const embla = createEmbla(root, { loop: true, duration: 22 })
  embla
    .on('select', () => onSelect(embla.selectedScrollSnap()))
    .on('pointerDown', () => {
      isHeld.value = true
    })
    .on('pointerUp', () => {
      isHeld.value = false
    })
  // Turns to the next slide. The browser moves both slides by itself, without a script for each frame.
  const turn = () => {
    const old = embla.selectedScrollSnap()
    embla.scrollNext(true)
    const next = embla.selectedScrollSnap()
    const move = (index: number, from: number) =>
      embla.slideNodes()[index]?.animate({ translate: [`${from * 100}%`, `${(from - 1) * 100}%`] }, turning)
    move(next, 1)
    move(old, next - old)
  }
  const leave = followSight(root, (isSeenNow) => {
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
}
