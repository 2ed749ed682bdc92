import { prefersReducedMotion } from '../../../platform/motion/reduced_motion'

/**
 * Moves what an element scrolls, fast at first and slower to its end; a touch stops it there. `move` is told how much of
 * the way is left, from 1 to 0, and `end` whether the way was gone to its end. The result stops it too.
 */
export function glide(
  element: HTMLElement,
  durationMs: number,
  move: (left: number) => void,
  end: (isThere: boolean) => void = () => {},
): () => void {
  const startedAt = performance.now()
  let frame = 0
  let isOver = false
  const finish = (isThere: boolean) => {
    if (isOver) return
    isOver = true
    cancelAnimationFrame(frame)
    element.removeEventListener('pointerdown', stop)
    end(isThere)
  }
  const stop = () => finish(false)
  const isJump = durationMs === 0 || prefersReducedMotion()
  const step = () => {
    const left = isJump ? 0 : Math.max(0, 1 - (performance.now() - startedAt) / durationMs)
    move(left ** 3)
    if (left > 0) frame = requestAnimationFrame(step)
    else finish(true)
  }
  element.addEventListener('pointerdown', stop, { passive: true })
  step()
  return stop
}
