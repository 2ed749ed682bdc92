/** How long nothing moves after a scroll. */
const pauseMs = 120

/** Tells of a scroll's end in browsers that don't do so: Safari before 26.2, Chromium before 114. */
export function tellScrollEnds(): void {
  if ('onscrollend' in window) return
  const waiting = new WeakMap<EventTarget, ReturnType<typeof setTimeout>>()
  /** When the last finger left, which a scroll may outlast; infinite while one rests. */
  let touchedUntil = Number.NEGATIVE_INFINITY
  const waitFor = (scroller: EventTarget) => {
    clearTimeout(waiting.get(scroller))
    const end = () => {
      if (performance.now() - touchedUntil < pauseMs) waitFor(scroller)
      else scroller.dispatchEvent(new Event('scrollend'))
    }
    waiting.set(scroller, setTimeout(end, pauseMs))
  }
  const passive = { capture: true, passive: true }
  const touch = ({ touches }: Event & Partial<TouchEvent>) => {
    touchedUntil = touches!.length > 0 ? Number.POSITIVE_INFINITY : performance.now()
  }
  addEventListener('scroll', ({ target }) => waitFor(target!), passive)
  addEventListener(
    'touchstart',
    (event) => {
      touch(event)
      // What is touched may be gone before the finger, and then nobody else hears of its end.
      for (const type of ['touchend', 'touchcancel']) event.target!.addEventListener(type, touch, passive)
    },
    passive,
  )
}
