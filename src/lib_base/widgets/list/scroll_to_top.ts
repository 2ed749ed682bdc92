const durationMs = 300

/** Brings a list back to its top, from however far. A touch stops it. */
export function scrollToTop(list: HTMLElement | null): void {
  if (!list || list.scrollTop <= 0) return
  // The long way would only be a blur, and draw everything that it passes.
  const from = Math.min(list.scrollTop, 2 * list.clientHeight)
  const startedAt = performance.now()
  let isStopped = false
  const move = () => {
    const left = Math.max(0, 1 - (performance.now() - startedAt) / durationMs)
    if (isStopped) return
    list.scrollTop = from * left ** 3
    if (left > 0) requestAnimationFrame(move)
  }
  const stop = () => {
    isStopped = true
  }
  list.addEventListener('pointerdown', stop, { once: true, passive: true })
  move()
}
