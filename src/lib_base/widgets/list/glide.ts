import { prefersReducedMotion } from '../../../platform/motion/reduced_motion'

/**
 * Moves what an element scrolls, fast at first and slower to its end. `move` is told how much of the way is left, from 1
 * to 0. A touch ends it early, and so does a call of the result. Who wants less movement is there at once; the place is
 * held for as long, since what comes into sight may still change its height.
 */
export function glide(
  element: HTMLElement,
  durationMs: number,
  move: (left: number) => void,
  onEnd = () => {},
): () => void {
  const isJump = prefersReducedMotion()
  const startedAt = performance.now()
  let frame = 0
  let isOver = false
  const end = () => {
    if (isOver) return
    isOver = true
    cancelAnimationFrame(frame)
    element.removeEventListener('pointerdown', end)
    onEnd()
  }
  const step = () => {
    const left = durationMs === 0 ? 0 : Math.max(0, 1 - (performance.now() - startedAt) / durationMs)
    move(isJump ? 0 : left ** 3)
    if (left > 0) frame = requestAnimationFrame(step)
    else end()
  }
  element.addEventListener('pointerdown', end, { passive: true })
  step()
  return end
}
