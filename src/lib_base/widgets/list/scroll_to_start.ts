import { prefersReducedMotion } from '../../../platform/motion/reduced_motion'

/** Brings a list back to where it begins, from however far: its top, or the end of a reversed one. A touch stops it. */
export function scrollToStart(list: HTMLElement | null, durationMs = 300): void {
  if (!list || list.scrollTop === 0) return
  if (prefersReducedMotion()) {
    list.scrollTop = 0
    return
  }
  // The long way would only be a blur, and draw everything that it passes.
  const most = 2 * list.clientHeight
  const from = Math.max(-most, Math.min(list.scrollTop, most))
  const startedAt = performance.now()
  let isStopped = false
  const stop = () => {
    isStopped = true
    list.removeEventListener('pointerdown', stop)
  }
  const move = () => {
    if (isStopped) return
    const left = Math.max(0, 1 - (performance.now() - startedAt) / durationMs)
    list.scrollTop = from * left ** 3
    if (left > 0) requestAnimationFrame(move)
    else stop()
  }
  list.addEventListener('pointerdown', stop, { passive: true })
  move()
}
